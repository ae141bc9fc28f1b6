import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { withSpeakers } from '#models/live/liveContent.ts';
import { channel } from '../channel/channel.ts';
import { changeContent } from './runningContent.ts';

/** Applies the known speakers of the current run, including corrections by the user. */
export function applyKnownSpeakerMap(): void {
  const map = useSpeakerCorrectionStore.getState().maps[channel.session.runId];
  if (map) changeContent((live) => withSpeakers(live, map));
}

useSpeakerCorrectionStore.subscribe(applyKnownSpeakerMap);
