/*
 * Turns the parts of a question into plain text, in the order words, attachments, document line.
 * Titles and file names are looked up now, so the stored text keeps them as they were when the
 * question was asked.
 */
import type { ProfileChatRequest } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { ownerForReading } from '../projects/momentAccess.ts';
import { splitQuestion } from './splitQuestion.ts';

/** Returns a question as it is stored: its text, followed by one line for each attachment. */
export function storedQuestion(
  context: ServiceContext,
  uid: number,
  request: ProfileChatRequest,
): string {
  const { moments, assets } = context.collections;
  // Line breaks in a name become spaces, so each attachment stays on one line. A missing or blank
  // name gives way to the id, as in `[文件: 42]`.
  const line = (kind: string, id: bigint, name?: string) =>
    `[${kind}: ${name?.replaceAll(/\s+/g, ' ').trim() || id}]`;

  const attached = request.content.flatMap(({ part }) => {
    switch (part.case) {
      case 'momentReference': {
        const { momentId: id } = part.value;
        // A moment may belong to someone else, so its owner is found first. Assets are looked up
        // under the asking user.
        const owner = ownerForReading(context, uid, String(id));
        return line('记录', id, moments.find(owner, String(id))?.moment?.title);
      }
      case 'inputImage':
      case 'inputFile': {
        const { assetId: id } = part.value;
        const kind = part.case === 'inputImage' ? '图片' : '文件';
        return line(kind, id, assets.find(uid, String(id))?.filename);
      }
      default:
        return [];
    }
  });
  const { words, document } = splitQuestion(request);
  return [words, ...attached, document].filter(Boolean).join('\n');
}
