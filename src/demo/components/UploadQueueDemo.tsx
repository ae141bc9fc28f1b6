/*
 * Shows the states of an upload twice: in a menu whose entries can be removed, and in a plain list
 * that stays complete. The sample rows are constants, and removing one only shortens the list held
 * in state.
 */
import { useState } from 'react';
import { RecordingUploadQueueRow } from '#features/upload/ui/RecordingUploadQueueRow.tsx';
import { UploadQueueMenu } from '#features/upload/ui/UploadQueueMenu.tsx';
import type { QueueEntry } from '#features/upload/ui/useUploadQueue.ts';
import { Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

const doNothing = () => {};

const waiting: QueueEntry['row'] = {
  filename: 'Monday planning with the design team.webm',
  failed: false,
  uploading: false,
  processing: false,
  checking: false,
  // The extra `then` drops the result of `demoRetry`, so the promise resolves to undefined.
  onDownload: () => demoRetry().then(doNothing),
  onRetry: doNothing,
};

/** One sample for each state of an upload. */
const rows: QueueEntry['row'][] = [
  { ...waiting, uploading: true, progress: 0.42 },
  { ...waiting, uploading: true },
  { ...waiting, uploading: true, processing: true, onCheckStatus: doNothing },
  waiting,
  { ...waiting, failed: true },
];

/** Shows the upload queue with sample recordings, which can be deleted. */
export function UploadQueueDemo() {
  const [left, setLeft] = useState(rows);
  // Compares by identity, which works because the state holds the very objects from `rows`.
  const remove = (row: QueueEntry['row']) =>
    setLeft((current) => current.filter((each) => each !== row));
  // Ids come from the position in the full list, so they survive a removal: without the first row
  // the others are still "1" to "4". The counts follow the remaining rows and start at 5 in total,
  // 1 failed and 3 active.
  return (
    <Specimens name="UploadQueueMenu, RecordingUploadQueueRow" column="24rem">
      <UploadQueueMenu
        entries={left.map((row) => ({
          id: String(rows.indexOf(row)),
          row,
          remove: async () => remove(row),
        }))}
        total={left.length}
        failures={left.filter(({ failed }) => failed).length}
        active={left.filter(({ uploading }) => uploading).length}
        percent={undefined}
        canRetry={false}
        retryAll={doNothing}
      />
      <ul className="vl-card divide-y divide-line px-4">
        {rows.map((row, index) => (
          <RecordingUploadQueueRow key={index} {...row} onDelete={doNothing} />
        ))}
      </ul>
    </Specimens>
  );
}
