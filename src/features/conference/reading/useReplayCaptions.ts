import { useEffect } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { t } from '#i18n/texts.ts';
import type { CaptionCue } from '../captions.ts';
import { useCaptions } from './captionState.ts';

/** Browsers can't remove a text track from a video, so all parts of a replay use the same track. */
const tracks = new WeakMap<HTMLMediaElement, TextTrack>();

function trackOf(video: HTMLMediaElement): TextTrack {
  const track = tracks.get(video) ?? video.addTextTrack('subtitles', t('detail.transcriptTab'));
  tracks.set(video, track);
  return track;
}

const marks: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

interface ReplayPart {
  offsetMs: number;
  /** 0 if the duration is unknown. */
  durationMs: number;
}

/** Returns the subtitles of one part of a replay. Their times are relative to the start of that part. */
export function captionsOfPart(
  cues: readonly CaptionCue[],
  { offsetMs, durationMs }: ReplayPart,
): CaptionCue[] {
  return cues
    .map((cue) => ({
      ...cue,
      startMs: Math.max(0, cue.startMs - offsetMs),
      endMs: Math.min(durationMs || Infinity, cue.endMs - offsetMs),
    }))
    .filter(({ startMs, endMs }) => startMs < endMs);
}

function toTrackCue({ id, startMs, endMs, text }: CaptionCue): VTTCue {
  const escaped = text.replaceAll(/[&<>]/g, (mark) => marks[mark]!);
  const cue = new VTTCue(startMs / 1000, endMs / 1000, escaped);
  return Object.assign(cue, { id, line: -7, size: 88, align: 'center' });
}

/** Shows the transcript as subtitles of the replay's video. */
export function useReplayCaptions(
  video: HTMLMediaElement | undefined,
  playbackUrl: string | undefined,
  offsetMs: number,
  durationMs: number,
): void {
  const { available, enabled, readCues } = useCaptions();
  useEffect(() => {
    if (!enabled || !available || !video || !playbackUrl) return undefined;
    if (!window.VTTCue || !video.addTextTrack) return undefined;
    let remove = () => {};
    const cancel = whenIdle(() => {
      const track = trackOf(video);
      const added = captionsOfPart(readCues(), { offsetMs, durationMs }).map(toTrackCue);
      track.mode = 'showing';
      for (const cue of added) track.addCue(cue);
      remove = () => {
        for (const cue of added) track.removeCue(cue);
        track.mode = 'disabled';
      };
    });
    return () => {
      cancel();
      remove();
    };
  }, [video, playbackUrl, offsetMs, durationMs, available, enabled, readCues]);
}
