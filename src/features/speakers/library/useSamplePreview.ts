/*
 * Plays samples through a single audio element and tells through `played` which one is current.
 * `toggle` pauses or resumes that sample, or else calls `stop`, fetches a URL and starts playback.
 * The events of the element set `playing`, so the state also follows a pause that `toggle` didn't
 * cause.
 */
import { useEffect, useRef, useState } from 'react';
import { hearAlone } from '#base/hearAlone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { voiceprintApi } from '../voiceprints/api.ts';

/** If the download URL expires sooner than this, a new URL is requested before the sample is played again. */
const shortestValidityMs = 30_000;

interface PlayedSample {
  sampleId: string;
  featureId: string;
  loading: boolean;
  playing: boolean;
}

/** Plays the samples of voiceprints, one at a time. */
export function useSamplePreview() {
  const { t } = useTranslation();
  const showToast = useToast();
  const report = useErrorToast();
  const [audio] = useState(() => Object.assign(new Audio(), { preload: 'none' }));
  const [played, setPlayed] = useState<PlayedSample>();
  const expiry = useRef(0);
  // Identifies the latest request by object identity. `stop` and unmounting clear it, so a
  // response that arrives later is dropped instead of starting a sound.
  const wantedSample = useRef<object>(undefined);

  const refuse = () => showToast(t('settings.vpPreviewUnavailable'), 'error');

  function stop(): void {
    wantedSample.current = undefined;
    audio.pause();
    audio.removeAttribute('src');
    setPlayed(undefined);
  }

  useEffect(() => {
    const control = new AbortController();
    const { signal } = control;
    // Leaves undefined as it is, so a 'pause' event that arrives after `stop` doesn't bring the
    // sample back.
    const markPlaying = (playing: boolean) => () => setPlayed((now) => now && { ...now, playing });
    audio.addEventListener('play', markPlaying(true), { signal });
    audio.addEventListener('play', () => hearAlone(audio), { signal });
    audio.addEventListener('pause', markPlaying(false), { signal });
    audio.addEventListener('ended', markPlaying(false), { signal });
    audio.addEventListener('error', () => setPlayed(undefined), { signal });
    return () => {
      control.abort();
      wantedSample.current = undefined;
      audio.pause();
    };
  }, [audio]);

  async function play(): Promise<void> {
    try {
      await audio.play();
    } catch (failure) {
      if (!isAbortError(failure)) refuse();
    }
  }

  async function toggle(featureId: string, sampleId: string): Promise<void> {
    if (played?.loading) return;
    const isHeard = played?.sampleId === sampleId && played.featureId === featureId;
    if (isHeard && audio.src) {
      if (!audio.paused) return audio.pause();
      // With 45 seconds left the loaded URL is used again; with 20 seconds left the code goes on
      // to fetch a new one.
      if (expiry.current - Date.now() > shortestValidityMs) return play();
    }

    stop();
    const mine = {};
    wantedSample.current = mine;
    setPlayed({ featureId, sampleId, loading: true, playing: false });
    try {
      const preview = await voiceprintApi.getVoiceprintSamplePreview(featureId, sampleId);
      if (wantedSample.current !== mine) return;
      // A time that can't be parsed gives NaN, for which the comparison above is false, so the
      // next replay after a pause fetches a new URL.
      expiry.current = Date.parse(preview.expires_at ?? '');
      audio.setAttribute('src', preview.download_url);
      setPlayed({ featureId, sampleId, loading: false, playing: false });
      await play();
    } catch (failure) {
      // A failure of an abandoned request must neither stop the sample that replaced it nor show
      // an error.
      if (wantedSample.current !== mine) return;
      stop();
      report(failure);
    }
  }
  return { played, toggle, stop };
}

export type SamplePreview = ReturnType<typeof useSamplePreview>;
