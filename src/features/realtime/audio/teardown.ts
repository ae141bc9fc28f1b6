import { channel, removeAudioPath } from '../channel/channel.ts';
import { cancelAudioPacer } from './pacing.ts';

/** Closes the audio context and all nodes that capture frames for live transcription. */
export function teardownRealtimeAudioGraph(): void {
  const { context, source, path, healthMonitor } = removeAudioPath();
  channel.counters.backpressureSince = 0;
  healthMonitor?.abort();
  cancelAudioPacer();
  const detached = path?.detach();
  source?.disconnect();
  path?.node?.disconnect();
  const close = () => {
    if (context && context.state !== 'closed') context.close().catch(() => {});
  };
  if (detached) void detached.then(close);
  else close();
}
