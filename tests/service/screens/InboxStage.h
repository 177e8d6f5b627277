// The service's screens with posts to show, which a stand-in on this machine gives them; and where these are kept.
#pragma once

#include <filesystem>
#include <string>

#include "engine/resources/JsonRecord.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "service/StandIn.h"
#include "service/TemporaryFolder.h"
#include "service/core/QuivexManager.h"
#include "service/screens/HubStage.h"

// The temporary folder is the first base, so it exists before HubStage starts the engine with a
// data folder inside it, and it is removed after everything that uses it. The server is a member
// and starts last, on the files that publish() has written.
class InboxStage : private TemporaryFolder, public HubStage {
public:
    explicit InboxStage(EngineOptions options = {.width = 1920, .height = 1080}, int morePosts = 0)
        : HubStage(withFolder(std::move(options))), server(publish(morePosts)) {
        const Json all = server.json("values.json").value_or(Json());
        for (const auto& [key, value] : all.map()) values().values[key] = value.write();
        service.GetUserJourneyData();
        QuivexManager::Instance()->FetchInboxMessages();
        runUntil([] { return !QuivexManager::Instance()->posts().empty(); });
    }
    template <class Condition>
    bool runUntil(const Condition& isMet, int mostFrames = 5000) {
        // Sleeps a little in each frame because the answers come from a real server. The result
        // tells whether the condition was met or the frames ran out.
        for (int frame = 0; frame < mostFrames && !isMet(); ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            run(1);
        }
        return isMet();
    }
    // The one that is seen now, of a kind; none if there is none.
    template <class Kind>
    static Kind* seen() {
        return ServiceOverlay::instance()->object().getBelow<Kind>();
    }

    StandIn server;

private:
    EngineOptions withFolder(EngineOptions options) const {
        options.dataFolder = folder / "player";
        return options;
    }

    // The stand-in's own posts, and short ones below them.
    std::filesystem::path publish(int morePosts) const {
        const std::filesystem::path made = folder / "service";
        // Works on a copy, so the added posts never reach the sample in the source tree.
        std::filesystem::copy(SOURCE_DIR "/tools/service/sample", made, std::filesystem::copy_options::recursive);
        Json all = Json::parse(readFile(made / "values.json").value_or("")).value_or(Json());
        Json index = all["qvxp_index"];
        // The list is a copy too. It has to be put back into the index, and the index into the
        // values, before the file is written.
        Json::List entries = index["posts"].list();
        for (int number = 0; number < morePosts; ++number) {
            // The sort order falls from -1 with the number: -1, -2, -3 and so on. Higher orders
            // come first, so these posts stay in sequence below those of order 0. Their dates keep
            // them current.
            RichInboxPost post{.id = fmt::format("more{}", number),
                               .group = "more",
                               .version = 1,
                               .status = "live",
                               .startDatetime = 1,
                               .endDatetime = 2147483647,
                               .sortOrder = -1 - number};
            PostTranslation& text = post.translations.emplace_back();
            text.languageCode = "en";
            text.subject = fmt::format("Number {} of many", number);
            // The file's name must match the "filename" entered in the index below, or the post
            // won't be found.
            writeFile(made / "web/posts" / (post.id + ".json"), writeRecord(post));
            entries.push_back(
                Json::Map{{"group", "more"}, {"version", 1}, {"status", "live"}, {"filename", post.id + ".json"}});
        }
        index.set("posts", entries);
        all.set("qvxp_index", index);
        writeFile(made / "values.json", all.write());
        return made;
    }
};
