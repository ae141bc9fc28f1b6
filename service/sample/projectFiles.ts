/*
 * Puts a handful of small text files into a project that already exists, marked as coming from a
 * device. The files are added one after the other and share one origin and one time of change.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { SnapshotFileSource } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { openProject } from '../projects/access.ts';
import { addProjectFile } from '../projects/snapshot.ts';
import type { Store } from '../store.ts';

/**
 * The keys are paths within the project, and a slash separates folders:
 * `Research/Interviews/Questions.txt` lies two folders deep.
 */
const texts = {
  'Pick-up page.md':
    '# Pick-up page\n\nDraw the page first, ask for the calendar then.\nOffer “any time after six” beside the hours.\n',
  'Lenders/Agnes.md':
    '# Agnes\n\nForty-two tools, one shed. Wants a photograph with each return.\n',
  'Lenders/House rules.md': '# House rules\n\n1. Bring it back clean.\n2. Say what broke.\n',
  'Research/Abandoned reservations.csv': 'page,left\nsearch,3\ntool,4\npick-up,18\npayment,5\n',
  'Research/Interviews/Questions.txt': 'What did you borrow last?\nWhat nearly stopped you?\n',
};

/** Adds files to a project in the cloud, as if a laptop had uploaded them. */
export async function addSampleProjectFiles(store: Store, uid: number, id: string) {
  // Thirty hours ago, in milliseconds, so the files look as if they were changed the day before or
  // earlier.
  const updatedAt = timestampFromDate(new Date(Date.now() - 30 * 60 * 60 * 1000));
  const origin = { source: SnapshotFileSource.DEVICE, deviceName: 'Sam’s laptop', updatedAt };
  for (const [path, text] of Object.entries(texts)) {
    // The project is opened again for each file, after the previous file has been added.
    await addProjectFile(store, openProject(store.state, uid, id), { path, text, ...origin });
  }
}
