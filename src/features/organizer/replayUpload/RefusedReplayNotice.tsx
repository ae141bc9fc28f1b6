import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useLeftReplays } from './leftReplays.ts';

const RefusedReplayCard = lazyPart(
  'refused-replay',
  async () => (await import('./RefusedReplayCard.tsx')).RefusedReplayCard,
);

/** Tells of the videos that the service no longer takes, and that only this device has. */
export function RefusedReplayNotice() {
  const replays = useLeftReplays((left) => left.replays);
  return replays
    .filter(({ isRefused }) => isRefused)
    .map((replay) => <RefusedReplayCard key={replay.replayUploadId} replay={replay} />);
}
