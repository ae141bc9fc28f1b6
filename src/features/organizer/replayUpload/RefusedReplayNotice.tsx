import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useRefusedReplays } from './refusedReplays.ts';

const RefusedReplayCard = lazyPart(
  'refused-replay',
  async () => (await import('./RefusedReplayCard.tsx')).RefusedReplayCard,
);

/** Tells of the videos that the service no longer takes, and that only this device has. */
export function RefusedReplayNotice() {
  const replays = useRefusedReplays((refused) => refused.replays);
  return replays.map((replay) => <RefusedReplayCard key={replay.replayUploadId} replay={replay} />);
}
