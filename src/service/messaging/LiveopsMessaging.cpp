/*
 * Brings the posts of the inbox to whoever asks and keeps the count of unread ones. FetchMessages
 * queues the caller and starts a fetch unless one is running: expand() turns the index into
 * entries, fetch() takes posts from the cache and has the others downloaded, and finish() filters,
 * sorts and hands them out. Callers who come meanwhile share that fetch, with the index and
 * options of the one who started it. Each caller is answered once at most, by the posts or by his
 * timeout, whichever sets hasAnswer first. Files and JSON are handled in the background, the rest
 * in routines on the host.
 */
#include "service/messaging/LiveopsMessaging.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <set>
#include <utility>

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/resources/JsonRecord.h"
#include "engine/resources/LowerCase.h"
#include "engine/storage/Preferences.h"
#include "service/backend/StoredKeys.h"
#include "service/messaging/InboxCache.h"

namespace {

constexpr int mostRequests = 5;                          // at once
constexpr size_t mostPosts = 300, mostBytes = 20 << 20;  // of a whole inbox; the rest is left out
constexpr int daysForPosts = 7, daysForImages = 30;      // how long the cache keeps what nobody looks at

std::string describe(const RichInboxIndexEntry& entry) {
    return fmt::format("filename={} group={} version={}", entry.filename, entry.group, entry.version);
}

// Newer conditions come with a weaker form for older games, which must not stand in the way of the newer one.
void dropOutdated(std::vector<Condition>& conditions, int clientVersion) {
    static constexpr int never = 500;  // no device is in such a percentile
    // Conditions written for a newer client than this one keep their impossible percentile. For
    // those written for this version or an older one it is taken out, and the remaining conditions
    // decide.
    if (clientVersion > LiveopsMessaging::GetQVXClientVersion()) return;
    std::erase_if(conditions, [](const Condition& condition) {
        return condition.constant_int == never && condition.value == Condition::Value::random_percentile;
    });
}

bool isRead(const std::string& id) {
    // The commas around both make whole ids match, also the first and the last: "12" is not found
    // in ",112,120,".
    const std::string ids = "," + Preferences::getText(storedKeys.readMessages) + ",";
    return ids.find("," + id + ",") != ids.npos;
}

// The screens of this language find its text in pieces already.
std::shared_ptr<RichInboxPost> readPost(std::string_view json, const std::string& language) {
    // What can't be read throws from here. cachedPost() treats that as a post that isn't cached,
    // while newPost() lets it through, and the background task fails.
    std::optional<RichInboxPost> post = readRecord<RichInboxPost>(json);
    if (!post) throw std::runtime_error("it is empty");
    if (post->isComplete()) post->GetTranslation(language).Blocks();
    return std::make_shared<RichInboxPost>(std::move(*post));
}

// None if there is none, or if the index names another address by now: a new version of the post.
std::shared_ptr<RichInboxPost> cachedPost(const InboxCache& cache, const RichInboxIndexEntry& entry,
                                          const std::string& language) {
    const std::optional<std::string> json = cache.read(entry.filename);
    if (!json) return nullptr;
    try {
        std::shared_ptr<RichInboxPost> post = readPost(*json, language);
        if (post->sourceUrl != entry.fullUri) return nullptr;
        // A difference here is only logged, and the cached post is still used, since its address
        // is the one that the index asks for.
        if (post->group != entry.group || post->version != entry.version || post->status != entry.status)
            logWarning("[QVX+] FetchJson() index and post mismatch: post.id={} {}", post->id, describe(entry));
        return post;
    } catch (const std::exception& error) {
        logError("[QVX+] GetPostCache() failed to read cache file: {} - {}", entry.filename, error.what());
        return nullptr;
    }
}

std::shared_ptr<RichInboxPost> newPost(const InboxCache& cache, const RichInboxIndexEntry& entry,
                                       const std::string& json, const std::string& language) {
    // Reading comes before writing, so an answer that is no post never gets into the cache. The
    // address has to be set before the write too, because cachedPost() compares it the next time.
    std::shared_ptr<RichInboxPost> post = readPost(json, language);
    post->sourceUrl = entry.fullUri;
    cache.write(entry.filename, writeRecord(*post));
    return post;
}

}  // namespace

// One fetch: what is still to be downloaded, and what has come.
struct LiveopsMessaging::Fetch {
    std::deque<RichInboxIndexEntry> missing;
    Posts posts;
    size_t bytes = 0;       // of their texts
    int downloads = 0;      // going on
    double deadline = 0.0;  // what has come until then is shown: better some posts than none

    // The sum is not taken back when a post finds no room, so from the first one refused all later
    // ones are refused as well, however small. Subjects and bodies count in all translations of a
    // post.
    void add(std::shared_ptr<RichInboxPost> post) {
        for (const PostTranslation& translation : post->translations)
            bytes += translation.subject.size() + translation.body.size();
        if (bytes <= mostBytes)
            posts.push_back(std::move(post));
        else
            logWarning("[QVX+] FetchMessages(): there is no room for the post {}", post->sourceUrl);
    }
};

LiveopsMessaging::LiveopsMessaging(Component& host, Conditions conditions)
    : host(host), conditions(std::move(conditions)) {}

void LiveopsMessaging::FetchMessages(Results onResults, RichInboxIndex index, RichInboxFetchOptions options) {
    options.CountryCode = lowerCase(options.CountryCode);
    options.LanguageCode = lowerCase(options.LanguageCode);
    // Shared by the list of callers and by giveUp(), which may still be waiting after the list has
    // been emptied.
    const auto caller = std::make_shared<Caller>(Caller{std::move(onResults), std::move(options)});
    callers.push_back(caller);
    // A negative timeout means that the caller waits for as long as the fetch takes.
    if (caller->options.Timeout >= 0.0f) startRoutine(*host, giveUp(caller), WhileHidden::GoOn);
    if (fetching.isRunning()) return;

    asked = caller->options;
    logInfo("[QVX+] FetchMessages(country={} language={} platform={})...", asked.CountryCode, asked.LanguageCode,
            asked.Platform);
    fetching = startRoutine(*host, fetch(expand(std::move(index))), WhileHidden::GoOn);
}

Routine LiveopsMessaging::giveUp(std::shared_ptr<Caller> caller) {
    co_await realSeconds(caller->options.Timeout);
    // The fetch goes on without this caller. He stays in the list until answer(), which passes
    // over him because of the flag.
    if (std::exchange(caller->hasAnswer, true)) co_return;
    caller->options.OnTimeout();
}

// ---- the index

std::vector<RichInboxIndexEntry> LiveopsMessaging::expand(RichInboxIndex index) {
    if (!index.posts && !index.posts2) logWarning("[QVX+] ParseIndex(): index or its posts array is null.");
    std::vector<RichInboxIndexEntry> entries = std::move(index.posts).value_or(std::vector<RichInboxIndexEntry>());
    for (ConditionalPosts& group : std::move(index.posts2).value_or(std::vector<ConditionalPosts>()))
        for (ConditionalValue& value : group.conditionalValues) {
            dropOutdated(value.conditions, value.post.clientVersion);
            // No placement's record and an empty moment are handed over, as posts have no counters
            // of their own. The break below ends the group at its first match, so a group gives
            // one post or none.
            if (!conditions.CheckConditions(value.conditions, nullptr, {})) continue;
            entries.push_back(std::move(value.post));
            break;
        }
    constexpr size_t longestAddress = 2000;
    if (index.baseUrl.size() > longestAddress) entries.clear();
    // Refused names go before the number is limited, so they take no places from posts that can be
    // shown.
    std::erase_if(entries, [](const RichInboxIndexEntry& entry) {
        const bool isPlain = InboxCache::isPlainName(entry.filename);
        if (!isPlain) logWarning("[QVX+] ParseIndex(): a post's file name is not allowed");
        return !isPlain;
    });
    if (entries.size() > mostPosts) {
        logWarning("[QVX+] ParseIndex(): of {} posts only the first {} count", entries.size(), mostPosts);
        entries.resize(mostPosts);
    }
    for (RichInboxIndexEntry& entry : entries)
        entry.fullUri = fmt::format("{}{}?version={}", index.baseUrl, escapeForWeb(entry.filename), entry.version);
    logInfo("[QVX+] ParseIndex(): version={} posts={}", index.indexVersion, entries.size());
    return entries;
}

// ---- the posts

Routine LiveopsMessaging::fetch(std::vector<RichInboxIndexEntry> entries) {
    // Shared with the downloads, since one may still be going on when the deadline has passed and
    // this routine has ended. Its post then comes too late for the callers, but is in the cache
    // for the next fetch.
    const auto current = std::make_shared<Fetch>();
    // The background work gets copies of all it needs and touches no member of this object. The
    // cache is made here and not inside, because posts() belongs on the main thread.
    const auto readCache = [entries = std::move(entries), cache = InboxCache::posts(), language = asked.LanguageCode] {
        Fetch found;
        for (const RichInboxIndexEntry& entry : entries)
            if (auto post = cachedPost(cache, entry, language))
                found.add(std::move(post));
            else
                found.missing.push_back(entry);
        return found;
    };
    const Task<Fetch> cached = workInBackground(readCache);
    co_await cached;
    if (cached.hasSucceeded()) *current = cached.value();

    constexpr float spareSeconds = 5.0f;  // of the caller's patience
    const float patience = asked.Timeout < 0.0f ? RichInboxFetchOptions().Timeout : asked.Timeout;
    // Stopping early lets finish() answer before giveUp() does: a timeout of 20 seconds leaves 15
    // for downloads, and one of 3 leaves 1, the least there is. The time runs from the end of the
    // cache reading, not from the caller's question.
    current->deadline = Time::real() + static_cast<double>(std::max(1.0f, std::floor(patience - spareSeconds)));
    while ((current->downloads > 0 || !current->missing.empty()) && Time::real() < current->deadline) {
        // This counts on download() running up to its first wait before startRoutine returns: only
        // that shortens the list and raises the number of downloads, and without it the loop would
        // not end.
        while (!current->missing.empty() && current->downloads < mostRequests)
            startRoutine(*host, download(current), WhileHidden::GoOn);
        co_await nextFrame();
    }
    const size_t late = current->missing.size() + static_cast<size_t>(current->downloads);
    if (late > 0) logError("[QVX+] FetchMessages(): {} posts did not come in time", late);
    finish(std::move(current->posts));
}

Routine LiveopsMessaging::download(std::shared_ptr<Fetch> current) {
    // The entry is taken out before the first wait, so no two downloads can get the same one.
    const RichInboxIndexEntry entry = std::move(current->missing.front());
    current->missing.pop_front();
    ++current->downloads;

    const auto secondsLeft = static_cast<float>(std::max(current->deadline - Time::real(), 1.0));
    const Task<HttpReply> reply = askWeb({.address = entry.fullUri, .timeoutSeconds = secondsLeft});
    co_await reply;
    if (reply.hasSucceeded() && reply.value().isGood()) {
        const auto read = [entry, cache = InboxCache::posts(), json = reply.value().body,
                           language = asked.LanguageCode] { return newPost(cache, entry, json, language); };
        const Task<std::shared_ptr<RichInboxPost>> post = workInBackground(read);
        co_await post;
        if (post.hasSucceeded())
            current->add(post.value());
        else
            logError("[QVX+] FetchJson() failed to parse JSON: {} : {}", describe(entry), post.failure().message);
    } else {
        logError("[QVX+] FetchJson() Error on download {}: {}", describe(entry),
                 reply.hasSucceeded() ? fmt::format("the server answers {}", reply.value().status)
                                      : reply.failure().message);
    }
    // Reached after a failure too, or fetch() would wait for this download until the deadline. A
    // post that failed isn't put back, so it is not tried again in this fetch.
    --current->downloads;
}

void LiveopsMessaging::finish(Posts posts) {
    logInfo("[QVX+] FetchMessages(): Total of {} posts fetched", posts.size());
    std::erase_if(posts, [](const auto& post) {
        if (!post->isComplete())
            logWarning("[QVX+] FetchJson() post data incomplete - filtering out: id={} group={} version={}", post->id,
                       post->group, post->version);
        return !post->isComplete();
    });
    posts = filterPosts(posts, asked);
    sortPosts(posts);

    int unread = 0;
    bool isFirstFeatured = true;
    // The posts are sorted by now, so the first featured one met here is the first in the order of
    // the inbox.
    for (const auto& post : posts) {
        post->isRead = isRead(post->id);
        const bool isFeatured = post->isIn(RichInboxPost::TagFeaturePost);
        // Three featured posts and two others, all unread, count as 1 + 2 = 3. If the first
        // featured post has been read, the other featured ones still don't count.
        if (!post->isRead && (!isFeatured || isFirstFeatured)) ++unread;  // only one featured post is ever on show
        if (isFeatured) isFirstFeatured = false;
        if (!asked.OnButtonClick) continue;
        for (PostTranslation& translation : post->translations) {
            translation.handleOpenUrl = asked.handleOpenUrl;
            // The function is kept inside the post itself, so a shared pointer here would keep the
            // post alive for ever. Once the post is gone, a press does nothing.
            translation.OnButtonClick = [onClick = asked.OnButtonClick,
                                         post = std::weak_ptr(post)](const std::string& link) {
                if (const auto pressed = post.lock()) onClick(*pressed, link);
            };
        }
    }
    setUnreadCount(unread);
    logInfo("[QVX+] FetchMessages(): completed with {} messages", posts.size());
    fetching = {};  // whoever asks from now on starts a new one
    answer(posts);
    startRoutine(*host, cleanUp(), WhileHidden::GoOn);
}

void LiveopsMessaging::answer(const Posts& posts) {
    // The list is emptied before anyone is called, since onResults may call FetchMessages, which
    // adds to it. Such a caller then waits for the new fetch and doesn't get these posts.
    const auto waiting = std::exchange(callers, {});
    for (const auto& caller : waiting)
        if (!std::exchange(caller->hasAnswer, true)) caller->onResults(posts);
}

Routine LiveopsMessaging::cleanUp() {
    co_await realSeconds(3.0f);  // the screens have more urgent work for now
    const auto removeUnused = [posts = InboxCache::posts(), images = InboxCache::images()] {
        posts.removeUnused(daysForPosts);
        images.removeUnused(daysForImages);
    };
    co_await inBackground(removeUnused);
}

// ---- unread posts

void LiveopsMessaging::setUnreadCount(int count) {
    // Listeners are told each time, even if the number is the same as before.
    unreadCount = count;
    logInfo("[QVX+] Unread message count changed to: {}", count);
    OnUnreadCountChanged(count);
}

// Estimates the count from the index alone, without loading a post. The filters and the rule for
// featured posts in finish() are not applied, so the next fetch may set another number.
void LiveopsMessaging::SetUnreadMessageCount(RichInboxIndex index) {
    std::set<std::string> read;
    const std::vector<RichInboxIndexEntry> entries = expand(std::move(index));
    for (const RichInboxIndexEntry& entry : entries) {
        // A post's id is taken to be its file name up to ".json", so "news_7.json" is looked up as
        // "news_7". A name without that ending is used whole.
        const std::string id = entry.filename.substr(0, entry.filename.find(".json"));
        if (isRead(id)) read.insert(id);
    }
    setUnreadCount(static_cast<int>(entries.size() - read.size()));
}

void LiveopsMessaging::MarkMessageAsRead(RichInboxPost& post) {
    if (std::exchange(post.isRead, true)) return;
    logInfo("[QVX+] Marking message as read: id={} title={}", post.id, post.title);
    // Another copy of the same post, say from an earlier fetch, may have been marked already. This
    // copy then gets its flag, but the id isn't stored twice and the count doesn't drop again.
    if (isRead(post.id)) return;
    const std::string ids = Preferences::getText(storedKeys.readMessages);
    Preferences::setText(storedKeys.readMessages, ids.empty() ? post.id : ids + "," + post.id);
    Preferences::flush();  // or it would open by itself again, should the game end now
    setUnreadCount(unreadCount - 1);
}
