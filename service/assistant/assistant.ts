/*
 * Offers questions to start a chat with, and answers requests for usage and capabilities with
 * fixed values. The questions come from a constant table. The language header, the batch id in the
 * request and the user's conversations decide which of them are returned. No state is kept between
 * calls, so the change from one batch to the other rests entirely on the id that the client sends.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import { ConnectorProvider } from '#schema/vorlane/connector/v1/connector_pb.ts';
import {
  ChatStarterBatchSchema,
  ChatStartersRequestSchema,
} from '#schema/vorlane/profile/v1/chat_starter_pb.ts';
import { GetProfileChatUsageResponseSchema } from '#schema/vorlane/profile/v1/chat_usage_pb.ts';
import type { Controller } from '../controller.ts';
import { languageFor } from '../core/language.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { tides } from '../sample/conversations/tides.ts';

/**
 * Suggested questions: for all users, and about the sample conversations. The client shows only questions of 8 to 22
 * characters.
 */
const questions: Record<LanguageCode, { general: string[]; aboutSamples: string[] }> = {
  en: {
    general: [
      'What can you do?',
      'What is still open?',
      'What went wrong?',
      'Who needs an answer?',
    ],
    aboutSamples: [
      'Who spoke about tides?',
      'Who carries the lathe?',
      'What did Agnes build?',
      'Where are the birds?',
    ],
  },
  zh: {
    general: [
      '你可以帮我做哪些事情？',
      '还有哪些事情没有完成？',
      '最近的对话里决定了什么？',
      '有哪些问题需要我答复？',
    ],
    aboutSamples: [
      '谁在对话里提到过潮汐？',
      '谁负责搬运那台车床？',
      '用户为什么放弃了预约？',
      '湿地里的鸟都在哪里？',
    ],
  },
  ja: {
    general: [
      '何をお願いできますか？',
      'まだ終わっていないことは？',
      '最近決まったことは何ですか？',
      '返事が必要な人は誰ですか？',
    ],
    aboutSamples: [
      '潮の話をしたのは誰ですか？',
      '旋盤を運ぶのは誰ですか？',
      '予約はなぜやめられたの？',
      '鳥はどこにいますか？',
    ],
  },
  ko: {
    general: [
      '무엇을 도와줄 수 있나요?',
      '아직 남은 일은 무엇인가요?',
      '최근에 무엇을 정했나요?',
      '누구에게 답해야 하나요?',
    ],
    aboutSamples: [
      '조수 이야기는 누가 했나요?',
      '선반은 누가 옮기나요?',
      '왜 예약을 포기했나요?',
      '새들은 어디에 있나요?',
    ],
  },
  es: {
    general: [
      '¿Qué puedes hacer?',
      '¿Qué queda pendiente?',
      '¿Qué salió mal?',
      '¿Quién espera algo?',
    ],
    aboutSamples: [
      '¿Quién habló de mareas?',
      '¿Quién lleva el torno?',
      '¿Qué construyó Agnes?',
      '¿Dónde están las aves?',
    ],
  },
  fr: {
    general: [
      'Que peux-tu faire ?',
      'Que reste-t-il ?',
      'Qu’est-ce qui cloche ?',
      'Qui attend un mot ?',
    ],
    aboutSamples: [
      'Qui parle des marées ?',
      'Qui porte le tour ?',
      'Qu’a bâti Agnes ?',
      'Où sont les oiseaux ?',
    ],
  },
};

/**
 * Handles requests for suggested questions, usage and capabilities of the assistant. The assistant has no language
 * model: it searches conversations for words.
 */
export const assistant: Controller = ({ collections }) => {
  function starters(call: ApiRequest) {
    const { expectedBatchId } = read(ChatStartersRequestSchema, call);
    // There are two batches, and they alternate: a request for "0" gets batch 1, and any other
    // value, including an unset one, gets batch 0.
    const batch = expectedBatchId === '0' ? 1 : 0;
    const { general, aboutSamples } = questions[languageFor(call.headers['accept-language'])];
    // The title alone would also match the sample conversation of other users, so the owner must
    // be compared as well.
    const hasSamples = collections.moments
      .with({ moment: { title: tides.title } })
      .some(({ uid }) => uid === call.uid);
    // Batch 0 takes the entries 0 and 1 of a list, batch 1 the entries 2 and 3. Each list in
    // `questions` therefore needs four entries, or the second batch comes up short.
    const [from, to] = [2 * batch, 2 * batch + 2];
    // Both cases offer four questions: two general ones and two about the samples, or all four
    // general ones. Without samples, both batches hold the same questions and differ only in their
    // ids.
    const offered = hasSamples
      ? [...general.slice(from, to), ...aboutSamples.slice(from, to)]
      : general;
    // The batch id is part of each question's id, as in "0-3" and "1-3", so ids from the two
    // batches never collide. The questions are picked within the call, so the state is "ready" at
    // once.
    return reply(ChatStarterBatchSchema, {
      batchId: String(batch),
      state: 'ready',
      items: offered.map((question, id) => ({ id: `${batch}-${id}`, question })),
    });
  }

  // Usage and capabilities don't depend on the caller: the total is an empty message, and the
  // capabilities are the same for every user. A change to what the assistant supports has to be
  // entered here by hand.
  return {
    calls: [
      ['POST', '/profile/chat/starters', 'user', starters],
      [
        'GET',
        '/profile/chat/usage',
        'user',
        () => reply(GetProfileChatUsageResponseSchema, { total: {} }),
      ],
      [
        'GET',
        '/assistant/capabilities',
        'user',
        () =>
          reply(AssistantCapabilitiesSchema, {
            agent: true,
            skills: true,
            routines: true,
            memory: true,
            projects: true,
            connectors: [ConnectorProvider.FEISHU],
          }),
      ],
    ],
  };
};
