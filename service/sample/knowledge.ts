/*
 * Files two of a user's stored conversations into a new folder and adds knowledge entries beside
 * them. The conversations are found by title among the moments already in the store, so they have
 * to be added first: with none there, the folder stays without conversations and nothing fails.
 * Folder, moments and entries are all kept under the same uid.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  KnowledgeSourceType,
  KnowledgeVisibility,
} from '#schema/vorlane/enterprise/v1/knowledge_pb.ts';
import { KnowledgeFolderSchema } from '#schema/vorlane/moment/v1/knowledge_pb.ts';
import { MomentKnowledgeSchema } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { addEntry } from '../knowledge/entries.ts';
import type { Store } from '../store.ts';
import { interview } from './conversations/interview.ts';
import { workshop } from './conversations/workshop.ts';

const entries = [
  {
    title: 'Opening hours of the tool library',
    content: `Monday and Thursday, 17:00 to 20:00.
Saturday, 10:00 to 14:00. Closed on public holidays.`,
  },
  {
    title: 'What we call things',
    content:
      'People who lend are lenders, never suppliers. People who borrow are neighbours. A tool is whole, worn or away.',
  },
  {
    title: 'How to return a borrowed tool',
    content: 'Clean it, dry it, and say what broke. Nobody pays for what broke in honest work.',
    sourceType: KnowledgeSourceType.LINK,
    sourceUri: 'https://example.com/tool-library/returns',
  },
  {
    title: 'Questions for the next insurance talk',
    content: 'Who pays when the lathe is carried by volunteers? Does the cover end at the door?',
    visibility: KnowledgeVisibility.PRIVATE,
  },
];

/** Adds a knowledge folder with conversations about the tool library, and knowledge entries for the organization. */
export function addSampleKnowledge({ state, collections }: Store, uid: number) {
  const now = timestampFromDate(new Date());
  const folderId = BigInt(state.nextId('knowledge_folder'));
  const folderName = 'Tool library';
  const folder = { id: folderId, name: folderName, createdAt: now, updatedAt: now };
  collections.folders.put(uid, folderId, create(KnowledgeFolderSchema, folder));
  // The titles come from the conversations themselves, so a renamed conversation is still found.
  // Their ids are handed out only when they are added to the store.
  const titles = [interview, workshop].map(({ title }) => title);
  for (const detail of collections.moments.of(uid)) {
    const moment = detail.moment!;
    if (!titles.includes(moment.title)) continue;
    const knowledge = create(MomentKnowledgeSchema, { folderId, folderName });
    // Both levels are copied, so the other fields of the detail and of its moment are kept and
    // only `knowledge` is replaced.
    collections.moments.put(uid, moment.id, { ...detail, moment: { ...moment, knowledge } });
  }
  for (const entry of entries) {
    // The entry is spread last, so its own fields win over these defaults. The entry about
    // returning a tool keeps LINK but becomes ORGANIZATION, and the one about insurance stays
    // PRIVATE but becomes MANUAL.
    addEntry(state, uid, {
      sourceType: KnowledgeSourceType.MANUAL,
      sourceUri: '',
      visibility: KnowledgeVisibility.ORGANIZATION,
      ...entry,
    });
  }
}
