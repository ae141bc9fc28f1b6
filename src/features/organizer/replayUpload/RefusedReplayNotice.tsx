import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useUnsentReplays } from './unsentReplays.ts';

const RefusedReplayCard = lazyPart(
  'refused-replay',
  async () => (await import('./RefusedReplayCard.tsx')).RefusedReplayCard,
);

/** Shows the videos that the service has refused, so that only this device has them. */
export function RefusedReplayNotice() {
  const replays = useUnsentReplays((store) => store.replays);
  return replays
    .filter(({ isRefused }) => isRefused)
    .map((replay) => <RefusedReplayCard key={replay.replayUploadId} replay={replay} />);
}
