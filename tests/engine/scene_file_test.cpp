/*
 * Writes small XML scene files into a temporary folder, has the engine build them, and checks
 * either the nodes and components that come out or the text of the error that is thrown. A text
 * goes through file(), which returns the name to load it by. The first test instantiates that
 * name, and the second sends it through fault() to get the message. Page is registered as an XML
 * element of its own, so that references and handlers can be bound in a file.
 */
#include "engine/scene_file.h"

#include <filesystem>
#include <fstream>

#include "engine/controls/button.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/resources.h"
#include "stage_fixture.h"
#include "temporary_folder.h"

namespace velmora {
namespace {

struct Page : Component {
  Ref<Label> title;
  Ref<Node> extra;
  // Still -1 as long as no handler has run. Pick stores its argument and Close stores 100, so the
  // number tells which one was called.
  int picked = -1;
  void Pick(int index) { picked = index; }
  void Close() { picked = 100; }
  static void describe(Describe& t) {
    // A file that leaves out 'title' is refused, as a case below shows, while 'extra' may be
    // missing.
    t.members<&Page::title>().optional<&Page::extra>().handlers<&Page::Pick, &Page::Close>();
  }
};
const Registered<Page> pageType("TestPage");

struct SceneFiles : StageTest {
  TemporaryFolder temporary;
  // Has to stay below temporary, because members are initialised in the order of their
  // declaration.
  std::filesystem::path folder = temporary.path();

  SceneFiles() { std::filesystem::create_directories(folder / "templates"); }
  ~SceneFiles() override {
    // The folders are global and would otherwise still name the temporary one after this test.
    Resources::setFolders({std::string(SOURCE_DIR) + "/assets", std::string(BUILD_DIR) + "/assets"});
  }
  // Each text gets a name of its own: files are read once.
  std::string file(const std::string& text) {
    static int count = 0;
    const std::string name = "test" + std::to_string(++count);
    // The unnamed stream closes at the end of the statement, so the text is on disk before the
    // folders are set.
    std::ofstream(folder / "templates" / (name + ".xml")) << text;
    Resources::setFolders({folder, std::string(SOURCE_DIR) + "/assets"});  // they are listed once
    return name;
  }
  // Returns the message of the SceneError, or an empty text if the file loads, which then fails
  // the caller's search for a line number.
  std::string fault(const std::string& text) {
    const std::string name = file(text);
    try {
      SceneFile::make(name);
    } catch (const SceneError& error) {
      const std::string told = error.what();
      EXPECT_NE(told.find(name + ".xml:"), std::string::npos) << told;
      return told;
    }
    return "";
  }
};

TEST_F(SceneFiles, PlacesFilesAndChangesWhatIsInside) {
  const std::string button = file(
      "<node size='200 100'><Image/><Button/><node id='text' name='Text'><Label text='old'/></node></node>");
  const std::string page = file(
      "<node name='Page'><TestPage title='ok.text'/>"
      "<use template='" +
      button +
      "' id='ok' name='Ok' pos='0 60'>"
      "<at><Button click='Pick(2)'/></at><at id='text' size='50 20'><Label text='new'/></at></use></node>");
  Node& made = instantiate(page, root);
  auto* page_ = made.get<Page>();
  ASSERT_TRUE(page_);
  EXPECT_EQ(made.name, "Page");
  // 'ok.text' leads from the used template into the node 'text' inside it, and finds the Label put
  // there in place of the old one.
  EXPECT_EQ(page_->title->text(), "new");
  EXPECT_EQ(page_->title->node().sizeDelta(), (Vec2{50, 20}));
  EXPECT_EQ(made.child(0)->position(), (Vec2{0, 60}));
  made.child(0)->get<Button>()->press();
  EXPECT_EQ(page_->picked, 2);
  // The press reached the handler of the copy only; the shared original is untouched.
  EXPECT_EQ(SceneFile::shared(page).get<Page>()->picked, -1);
}

TEST_F(SceneFiles, TellFaultsWithFileAndLine) {
  const struct {
    const char *text, *line, *what;
  } cases[] = {
      {"<node>\n<Nothing/></node>", ":2:", "no component Nothing"},
      {"<node><Image\n colour='#ffffff'/></node>", ":1:", "has no 'colour'"},
      {"<node>\n\n<Image color='green'/></node>", ":3:", "no colour"},
      {"<node><Image picture='no such'/></node>", ":1:", "no picture 'no such'"},
      {"<node><Image on='no'/></node>", ":1:", "neither true nor false"},
      {"<node><InputField characterLimit='2.5'/></node>", ":1:", "no whole number"},
      {"<node><Label key='no such key'/></node>", ":1:", "no text 'no such key'"},
      {"<node>\n<TestPage/></node>", ":2:", "needs 'title'"},
      {"<node><TestPage title='gone'/></node>", ":1:", "no 'gone'"},
      {"<node id='x'><TestPage title='x'/></node>", ":1:", "no component of the wanted type"},
      {"<node><node>\n<Button click='Fly'/></node></node>", ":2:", "handles 'Fly'"},
      {"<node><Label text='a'/><TestPage title='#b'/><node id='b'><Label/><Button "
       "click='Pick'/></node></node>",
       ":1:", "wants an argument"},
      {"<node><node id='a'/>\n<node id='a'/></node>", ":2:", "a second 'a'"},
      {"<node flavour='2'/>", ":1:", "no 'flavour'"},
      {"<node>\n<use template='missing'/></node>", ":2:", "no scene file"},
      {"<node>\n</nod>", ":2:", ""},
  };
  for (const auto& c : cases) {
    const std::string told = fault(c.text);
    EXPECT_NE(told.find(c.line), std::string::npos) << c.text << "\n  told: " << told;
    EXPECT_NE(told.find(c.what), std::string::npos) << c.text << "\n  told: " << told;
  }
}

}  // namespace
}  // namespace velmora
