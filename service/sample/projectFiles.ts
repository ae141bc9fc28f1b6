import { randomUUID } from 'node:crypto';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ListSnapshotFilesResponseSchema,
  SnapshotFileSchema,
  SnapshotFileSource,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import type { Store } from '../store.ts';
import { projectFilesOf } from '../projects.ts';

const texts = {
  'Pick-up page.md':
    '# Pick-up page\n\nDraw the page first, ask for the calendar then.\nOffer “any time after six” beside the hours.\n',
  'Lenders/Agnes.md':
    '# Agnes\n\nForty-two tools, one shed. Wants a photograph with each return.\n',
  'Lenders/House rules.md': '# House rules\n\n1. Bring it back clean.\n2. Say what broke.\n',
  'Research/Abandoned reservations.csv': 'page,left\nsearch,3\ntool,4\npick-up,18\npayment,5\n',
  'Research/Interviews/Questions.txt': 'What did you borrow last?\nWhat nearly stopped you?\n',
};

/** The cloud copy of a project's folder, as a laptop left it there. */
export async function addSampleProjectFiles({ state, objects }: Store, uid: number, id: string) {
  const updatedAt = timestampFromDate(new Date(Date.now() - 30 * 60 * 60 * 1000));
  const files = [];
  for (const [path, text] of Object.entries(texts)) {
    const versionId = randomUUID();
    const key = `${uid}/projects/${id}/${versionId}`;
    const { sha256, size } = await objects.put(key, 'text/plain; charset=utf-8', Buffer.from(text));
    const file = { path, versionId, sha256, sizeBytes: BigInt(size), updatedAt };
    const origin = { source: SnapshotFileSource.DEVICE, deviceName: 'Sam’s laptop' };
    files.push(create(SnapshotFileSchema, { ...file, ...origin }));
  }
  const totalBytes = files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0n);
  const copy = {
    files,
    state: { revision: 1n, fileCount: BigInt(files.length), totalBytes, updatedAt },
  };
  projectFilesOf(state).put(uid, id, create(ListSnapshotFilesResponseSchema, copy));
}
