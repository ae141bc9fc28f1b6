/*
 * Builds the profile answer from what the user said in conversations, what the account declares,
 * and the stored goals and relations. Nothing here is saved: each request reads the transcripts
 * again, picks lines by pattern and shapes them into thoughts, facts and attention topics. `get`
 * takes the etag before its first await, then loads lines for separate time windows and passes one
 * 90-day list to both the thoughts and the facts. The language header chooses topic names and
 * labels, while quoted lines stay as they were spoken.
 */
import { timestampFromMs, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { enumWord } from '#schema/readers/enumWords.ts';
import { fromJson } from '#schema/runtime.ts';
import {
  type DeclaredProfileMessage,
  DeclaredProfileMessageSchema,
  InterestTopic,
} from '#schema/vorlane/identity/v1/user_pb.ts';
import { ListAttentionTopicPresetKeywordsResponseSchema } from '#schema/vorlane/profile/v1/attention_pb.ts';
import { ProfileFactTemporalMode } from '#schema/vorlane/profile/v1/fact_pb.ts';
import { GetProfileResponseSchema } from '#schema/vorlane/profile/v1/profile_pb.ts';
import {
  ProfileSettingsSchema,
  ProfileVisibility,
} from '#schema/vorlane/profile/v1/settings_pb.ts';
import { threadsOf } from '../assistant/threads.ts';
import type { Controller } from '../controller.ts';
import { dayMs } from '../core/days.ts';
import { reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { accountsOf } from '../signin/accounts.ts';
import { goalsOf } from './goals.ts';
import { relationsOf } from './relations.ts';
import { profileRevision } from './revision.ts';
import { evidenceOf, type Line, linesSaid, countConversations, countDays } from './spokenLines.ts';
import { textsFor } from './texts/profileTexts.ts';
import { attentionTo, presetKeywords, topicNames, topicOf } from './topics.ts';

/** How long after a message to the assistant the profile's etag changes. */
const learningMs = 5000;
const attentionDays = 30;
const thoughtDays = 90;
const mostThoughts = 40;
/**
 * Applies to goals and to relations separately, so one answer can hold 100 of each.
 */
const mostPerList = 100;

/**
 * `opinion` matches lines in which people say what they think. `statement` matches facts about themselves. These
 * patterns know only English and Chinese.
 */
const opinion =
  /\bI (think|believe|feel|hope|wonder|want|would (rather|like|love))\b|\b(should|may be|let us|lovely)\b|我(觉得|认为|希望|想)/;
const statement = /\b(I am|I have|I live|I work|My \w+ (is|was)) (?!not)|我(是|有|住在|喜欢)/;

/** Removes lines with the same text as an earlier line. */
function onceEach(lines: Line[]) {
  const texts = new Set<string>();
  // The left side is read before `add` runs, so the size grows only for a new text. For "a", "b",
  // "a" the comparisons are 0 < 1, 1 < 2 and 2 < 2, which drops the third line.
  return lines.filter(({ text }) => texts.size < texts.add(text).size);
}

/** Returns lines in which the user gives an opinion, without repetitions. */
export const opinionsIn = (lines: Line[]): Line[] =>
  onceEach(lines.filter(({ isUser, text }) => isUser && opinion.test(text)));

/**
 * Shared by the profile answer and the settings answer, so both report the same visibility.
 */
const settings = { visibility: ProfileVisibility.PRIVATE };

/** Handles requests for the user's profile, which consists of quotes and counts from conversations. */
export const profile: Controller = ({ state, collections }) => {
  function thoughtsIn(lines: Line[], language?: string) {
    const nameOf = topicNames(language);
    // Lines arrive with the newest conversation first and repetitions are already gone, so the cut
    // keeps the 40 most recent distinct opinions. Cutting before removing repetitions could leave
    // fewer.
    return opinionsIn(lines)
      .slice(0, mostThoughts)
      .map((line) => {
        // A line without a recognised topic is filed under its conversation's title, so it still
        // lands in a group.
        const topic = topicOf(line.text);
        return {
          thoughtId: line.segmentId,
          topic: topic ? nameOf(topic) : line.moment.title,
          content: line.text,
          occurredAt: timestampFromMs(line.at),
          evidence: [evidenceOf(line)],
          quote: line.text,
        };
      });
  }

  function factsOf(
    { occupation, industry, interestTopics }: DeclaredProfileMessage,
    lines: Line[],
    language?: string,
  ) {
    const { facts } = textsFor(language);
    const nameOf = topicNames(language);
    const statements = lines.filter(({ isUser, text }) => isUser && statement.test(text));
    const own = onceEach(statements).slice(0, 20);
    const categories = [
      {
        categoryId: 'work',
        name: facts.work,
        facts: [
          { factId: 'occupation', title: facts.occupation, content: occupation },
          { factId: 'industry', title: facts.industry, content: industry },
        ].map((fact) => ({ ...fact, temporalMode: ProfileFactTemporalMode.CURRENT })),
      },
      {
        categoryId: 'interests',
        name: facts.interests,
        facts: interestTopics.flatMap((each) => {
          const topic = enumWord(InterestTopic, each);
          // Stays falsy when the enum value has no word or the word has no name. The empty array
          // below then makes `flatMap` leave the interest out.
          const name = topic && nameOf(topic);
          return name ? { factId: `interest-${topic}`, title: name, content: name } : [];
        }),
      },
      {
        categoryId: 'said',
        name: facts.said,
        facts: own.map((line) => ({
          factId: `fact-${line.segmentId}`,
          title: line.moment.title,
          content: line.text,
          occurredAt: timestampFromMs(line.at),
          evidence: [evidenceOf(line)],
          temporalMode: ProfileFactTemporalMode.CURRENT,
          quote: line.text,
        })),
      },
    ];
    // Facts without content go first, because only then is it known which categories are empty.
    // With no occupation but the industry "Retail", the work category keeps one fact; with
    // neither, it disappears.
    return categories
      .map((category) => ({ ...category, facts: category.facts.filter(({ content }) => content) }))
      .filter((category) => category.facts.length > 0);
  }

  async function attentionOf(uid: number, language?: string) {
    const now = Date.now();
    const began = now - attentionDays * dayMs;
    const lines = await linesSaid(collections, uid, began, now);
    // The 30 days before the current window, for comparison. A span includes its start but not its
    // end, so a conversation exactly at `began` counts in the newer window only.
    const earlier = await linesSaid(collections, uid, began - attentionDays * dayMs, began);
    const topics = await attentionTo(lines, earlier, language);
    if (topics.length === 0) return undefined;
    return {
      topics,
      sourceRecordCount: countConversations(lines),
      activeDayCount: countDays(lines),
      windowStartedAt: timestampFromMs(began),
      windowEndedAt: timestampFromMs(now),
    };
  }

  // Joins three counts into a text such as "12.3.7": messages older than the delay, conversations,
  // and recorded profile changes. The dots keep different counts apart, since 1 and 12 would
  // otherwise read like 11 and 2. Parts of the profile stored elsewhere change the etag only
  // through `profileRevision`.
  function etagOf(uid: number) {
    // Time alone moves this count: a message sent at 0 ms is left out at 5000 ms and counted from
    // 5001 ms, without any write in between.
    const learned = threadsOf(state)
      .of(uid)
      .flatMap(({ messages }) => messages)
      .filter(({ createdAt }) => timestampMs(createdAt!) < Date.now() - learningMs);
    const moments = collections.moments.ids(uid).length;
    return [learned.length, moments, profileRevision(state, uid)].join('.');
  }

  async function get({ uid, headers }: ApiRequest) {
    // Calculate the etag first. If the profile changes while it is being read, the client then loads the profile again.
    const profileEtag = etagOf(uid);
    const language = headers['accept-language'];
    const recentAttention = await attentionOf(uid, language);
    // Used for thoughts, facts and the conversation count. That count therefore covers all
    // conversations with lines in the 90 days, not just those quoted in the timeline.
    const lines = await linesSaid(collections, uid, Date.now() - thoughtDays * dayMs);
    const timeline = thoughtsIn(lines, language);
    // A Set keeps the order of first appearance, so the group with the most recent thought comes
    // first. Each thought has one topic and so belongs to exactly one group.
    const topics = [...new Set(timeline.map(({ topic }) => topic))];
    // The user may have deleted the account since the request began.
    const declared = fromJson(
      DeclaredProfileMessageSchema,
      accountsOf(state).get(uid)?.profile ?? {},
    );
    const factCategories = factsOf(declared, lines, language);
    // Kept whole until the reply, because the truncated flag compares the full length: 100 goals
    // give false, 101 give true and a list of 100.
    const goals = goalsOf(state).of(uid);
    const relations = relationsOf(state).of(uid);
    return reply(GetProfileResponseSchema, {
      profile: {
        overview: {
          factCount: factCategories.reduce((sum, { facts }) => sum + facts.length, 0),
          positioning: [declared.occupation, declared.industry].filter(Boolean).join(' · '),
        },
        thoughts: {
          timeline,
          groups: topics.map((name) => ({
            groupId: name,
            name,
            thoughts: timeline.filter(({ topic }) => topic === name),
          })),
          sourceRecordCount: countConversations(lines),
        },
        factCategories,
        recentAttention,
      },
      goals: goals.slice(0, mostPerList),
      relations: relations.slice(0, mostPerList),
      goalsTruncated: goals.length > mostPerList,
      relationsTruncated: relations.length > mostPerList,
      settings,
      profileEtag,
      generatedAt: timestampNow(),
    });
  }

  // Only `get` uses stored data. The preset keywords depend on the language header alone.
  return {
    calls: [
      ['GET', '/profile', 'user', get],
      [
        'GET',
        '/profile/attention-topics/preset-keywords',
        'user',
        ({ headers }) =>
          reply(ListAttentionTopicPresetKeywordsResponseSchema, {
            topics: presetKeywords(headers['accept-language']),
          }),
      ],
      [
        'PATCH',
        '/profile/settings',
        'user',
        () => reply(ProfileSettingsSchema, { ...settings, updatedAt: timestampNow() }),
      ],
    ],
  };
};
