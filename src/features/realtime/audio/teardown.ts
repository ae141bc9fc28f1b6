import { channel, takeAudioPath } from '../channel/channel.ts';
import { cancelAudioPacer } from './pacing.ts';

/** Lets go of everything between the captured sound and the queue. */
export function teardownRealtimeAudioGraph(): void {
  const { context, source, path, healthMonitor } = takeAudioPath();
  channel.counters.backpressureSince = 0;
  healthMonitor?.abort();
  cancelAudioPacer();
  path?.detach();
  source?.disconnect();
  path?.node?.disconnect();
  if (context && context.state !== 'closed') context.close().catch(() => {});
}
