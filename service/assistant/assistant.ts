import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import { ConnectorProvider } from '#schema/vorlane/connector/v1/connector_pb.ts';
import {
  ChatStarterBatchSchema,
  ChatStartersRequestSchema,
} from '#schema/vorlane/profile/v1/chat_starter_pb.ts';
import { GetProfileChatUsageResponseSchema } from '#schema/vorlane/profile/v1/chat_usage_pb.ts';
import type { LanguageCode } from '#texts/supportedLanguages.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { languageFor } from '../ground/language.ts';
import { read, reply } from '../ground/messages.ts';

/** By language, four at a time. Each is 8 to 22 characters long. */
const questions: Record<LanguageCode, string[][]> = {
  en: [
    ['What can you do?', 'Who spoke about tides?', 'What is still open?', 'Who carries the lathe?'],
    ['What did Agnes build?', 'Where are the birds?', 'What went wrong?', 'Who needs an answer?'],
  ],
  zh: [
    [
      '你可以帮我做哪些事情？',
      '谁在对话里提到过潮汐？',
      '还有哪些事情没有完成？',
      '谁负责搬运那台车床？',
    ],
    [
      '最近的对话里决定了什么？',
      '有哪些问题需要我答复？',
      '用户为什么放弃了预约？',
      '下一次会议该谈些什么？',
    ],
  ],
  ja: [
    [
      '何をお願いできますか？',
      '潮の話をしたのは誰ですか？',
      'まだ終わっていないことは？',
      '旋盤を運ぶのは誰ですか？',
    ],
    [
      '最近決まったことは何ですか？',
      '返事が必要な人は誰ですか？',
      '予約はなぜやめられたの？',
      '次の会議で話すことは？',
    ],
  ],
  ko: [
    [
      '무엇을 도와줄 수 있나요?',
      '조수 이야기는 누가 했나요?',
      '아직 남은 일은 무엇인가요?',
      '선반은 누가 옮기나요?',
    ],
    [
      '최근에 무엇을 정했나요?',
      '누구에게 답해야 하나요?',
      '왜 예약을 포기했나요?',
      '다음 회의 주제는 뭔가요?',
    ],
  ],
  es: [
    [
      '¿Qué puedes hacer?',
      '¿Quién habló de mareas?',
      '¿Qué queda pendiente?',
      '¿Quién lleva el torno?',
    ],
    ['¿Qué construyó Agnes?', '¿Dónde están las aves?', '¿Qué salió mal?', '¿Quién espera algo?'],
  ],
  fr: [
    ['Que peux-tu faire ?', 'Qui parle des marées ?', 'Que reste-t-il ?', 'Qui porte le tour ?'],
    ['Qu’a bâti Agnes ?', 'Où sont les oiseaux ?', 'Qu’est-ce qui cloche ?', 'Qui attend un mot ?'],
  ],
};

/** What the assistant can do and offers. No model answers here: it finds words in conversations. */
export const assistant: Family = () => {
  function starters(asked: Asked) {
    const { expectedBatchId } = read(ChatStartersRequestSchema, asked);
    const batch = expectedBatchId === '0' ? 1 : 0;
    const offered = questions[languageFor(asked.headers['accept-language'])];
    return reply(ChatStarterBatchSchema, {
      batchId: String(batch),
      state: 'ready',
      items: offered[batch]!.map((question, id) => ({ id: `${batch}-${id}`, question })),
    });
  }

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
