import type { AssistantTexts } from './texts.ts';

export const ja: AssistantTexts = {
  help: 'このパソコンには、質問に答える言語モデルがありません。会話の中から言葉を探すほか、次のような英語の頼みごとに応えます。',
  noFiles: 'このパソコンでは、画像やファイルの中身を読み取れません。',
  noWeb: 'このパソコンでは、ウェブで調べものができません。',
  done: '完了しました。',
  found:
    'このパソコンには、質問に答える言語モデルがありません。会話の中に、次の発言が見つかりました。',
  notFound:
    'このパソコンには、質問に答える言語モデルがありません。調べた会話の中に、この言葉は見つかりませんでした。',
  said: 'このパソコンには、質問に答える言語モデルがありません。次のような発言がありました。',
  notSaid:
    'このパソコンには、質問に答える言語モデルがありません。このセッションでは、まだ誰もこの言葉を口にしていません。',

  weeklyReport: '週報',
  weeklyReportIsWritten: 'この7日間の録音とやることをまとめました。',
  talks: '話したこと',
  noTalks: '今週の録音はありません。',
  doneTodos: '終えたこと',
  noDoneTodos: '今週終えたやることはありません。',
  stillOpen: '残っていること',
  noOpenTodos: '残っているやることはありません。',
  today: '今日',
  nothingToday: '今日の予定はありません。',
  todos: 'やること',
  noAppointment: '予定はありません。',

  noMeeting: '要約のある会議はまだありません。',
  nothingOpen: (meeting) => `「${meeting}」で残った課題はありません。`,
  open: (meeting) => `「${meeting}」で残った、次回の議題です。`,
  thanks: (meeting) => `「${meeting}」へのご参加ありがとうございました。`,
  next: '今後の予定：',
  slides: (meeting) => `スライド：${meeting}`,
  slidesAreWritten: (title) => `「${title}」を作成しました。見出しごとに新しいスライドになります。`,
  nothingToDo: (meeting) => `「${meeting}」で決まったやることはありません。`,
  allListed: (meeting) => `「${meeting}」のやることは、すべてリストに入っています。`,
  toDo: (meeting) => `「${meeting}」のやることです。承認されるまで、何も追加しません。`,
};
