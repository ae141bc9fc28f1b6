/*
 * Holds the assistant's answers, headings and error reasons in Japanese, in the polite form. Keys
 * and parameters match those of the other languages. The sample request in `noNote` stays in
 * English, as `help` asks for English requests.
 */
import type { AssistantTexts } from './texts.ts';

export const ja: AssistantTexts = {
  help: 'このパソコンには、質問に答える言語モデルがありません。会話の中から言葉を探すほか、次のような英語の頼みごとに応えます。',
  noFiles: 'このパソコンでは、画像やファイルの中身を読み取れません。',
  noWeb: 'このパソコンでは、ウェブで調べものができません。',
  done: '完了しました。',
  proposed: '次の操作を提案します。承認されるまで、何も変更しません。',
  remembered: '覚えておきます。',
  noNote: 'メモの内容も書いてください。例：“Save as a note: the lathe needs two people”',
  // Titles stand in corner brackets, with no space around them.
  written: (title) => `「${title}」を作成しました。ここで読んだり、編集したりできます。`,
  byAssistant: 'アシスタントが作成しました。',
  folderHolds: 'フォルダには次のファイルがあります。',
  folderFound: 'フォルダの中に、次の内容が見つかりました。',
  nothing: '何もありません。',
  // The reason is a sentence of its own here and not a clause after a colon. It must come without
  // 「。」, which is added: 404 gives “うまくいきませんでした。対象がすでに削除されています。”
  failed: (reason) => `うまくいきませんでした。${reason}。`,
  reasons: {
    USER_TODO_ETAG_MISMATCH: 'その間に内容が変更されました',
    404: '対象がすでに削除されています',
    PROJECT_PERMISSION_DENIED: 'このプロジェクトでのあなたの役割では許可されていません',
    PROJECT_FILE_NOT_SHARED: 'このファイルはパソコンの外に共有できません',
    PROJECT_SCRIPTS_DISABLED: 'このプロジェクトではスクリプトを実行できません',
    PROJECT_SCRIPT_FAILED: 'スクリプトが失敗しました',
    PROJECT_DEVICE_UNAVAILABLE: 'パソコンが接続されていません',
    PROJECT_FILE_EXISTS: '同じ名前のファイルがすでにあります',
    PROJECT_FILE_NOT_FOUND: 'パソコンにそのファイルがありません',
  },
  found:
    'このパソコンには、質問に答える言語モデルがありません。会話の中に、次の発言が見つかりました。',
  notFound:
    'このパソコンには、質問に答える言語モデルがありません。調べた会話の中に、この言葉は見つかりませんでした。',
  said: 'このパソコンには、質問に答える言語モデルがありません。次のような発言がありました。',
  notSaid:
    'このパソコンには、質問に答える言語モデルがありません。このセッションでは、まだ誰もこの言葉を口にしていません。',

  weeklyReport: '週報',
  talks: '話したこと',
  doneTodos: '終えたこと',
  stillOpen: '残っていること',
  today: '今日',
  todos: 'やること',
  noAppointment: '予定はありません。',

  noMeeting: '要約のある会議はまだありません。',
  // The colon is the full-width one, so no space follows it.
  slides: (meeting) => `スライド：${meeting}`,
  nothingToDo: (meeting) => `「${meeting}」から、やることに追加するものはありません。`,
  // Shown above the proposed to-dos.
  toDo: (meeting) => `「${meeting}」のやることです。承認されるまで、何も追加しません。`,
};
