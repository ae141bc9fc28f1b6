import type { ProfileChatRequest } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';

/** Splits a question into its words and the last line, in which the client names an attached artifact. */
export function splitQuestion({ content }: Pick<ProfileChatRequest, 'content'>) {
  const text = content
    .flatMap(({ part }) => (part.case === 'inputText' ? [part.value] : []))
    .join('\n');
  const [document] = /(?<=^|\n)\[文件: [^\n]+\]$/.exec(text) ?? [];
  return { words: text.slice(0, text.length - (document?.length ?? 0)).trimEnd(), document };
}

/** Returns the ids of the moments that are attached to a question. */
export const momentsIn = (content: ProfileChatRequest['content']): bigint[] =>
  content.flatMap(({ part }) => (part.case === 'momentReference' ? [part.value.momentId] : []));

/** Whether a question is about attached files, and not about moments. */
export const isAboutFiles = (content: ProfileChatRequest['content']): boolean =>
  momentsIn(content).length === 0 &&
  (splitQuestion({ content }).document !== undefined ||
    content.some(({ part }) => /^input(File|Image)$/.test(part.case ?? '')));
