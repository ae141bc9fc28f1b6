import { useEffect, useRef, useState } from 'react';
import { isStillWanted } from '#base/isStillWanted.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { usePlaybackReport } from '../reading/playbackPosition.ts';
import { locateReplayPosition, replayDuration, replayPartOffsets } from './timeline.ts';
import { type ReplayAccessInput, useReplayAccess } from './useReplayAccess.ts';

type Access = ConferenceReplayAccessRecord;

interface PendingSeek {
  /** Position within the part that is loading. */
  localMs: number;
  play: boolean;
}

interface ReplayPartsInput extends Omit<ReplayAccessInput, 'onAccessChange'> {
  element: HTMLMediaElement | null;
  play: () => void;
}

const partOf = ({ parts }: Access, number?: number) =>
  parts.find(({ part_number }) => part_number === number) ?? parts[0];

function seekElement(element: HTMLMediaElement, localMs: number): void {
  element.currentTime = localMs / 1000;
}

/** Plays several files as one recording: keeps the position, and continues with the next file. */
export function useReplayParts({ element, play, ...input }: ReplayPartsInput) {
  const [partNumber, setPartNumber] = useState<number>();
  const [localSeconds, setLocalSeconds] = useState(0);
  const [playing, setPlaying] = useState(false);
  const pending = useRef<PendingSeek>(undefined);
  /** A seek that was requested before the files were known. */
  const earlySeek = useRef<{ positionMs: number; play: boolean }>(undefined);

  const hiddenAt = useRef(Infinity);
  // While a session is unpublished, its player is hidden but stays mounted, so pause the player.
  useEffect(() => {
    if (pending.current && !isStillWanted('goOn', hiddenAt.current)) pending.current.play = false;
    return () => {
      hiddenAt.current = Date.now();
      element?.pause();
    };
  }, [element]);

  const localMs = () => (element?.currentTime || localSeconds) * 1000;

  function savePosition(wantsPlay: boolean): void {
    pending.current ??= { localMs: localMs(), play: wantsPlay };
    pending.current.play = wantsPlay;
  }

  function enterPart(number: number, place: PendingSeek): void {
    pending.current = place;
    setPartNumber(number);
    setLocalSeconds(place.localMs / 1000);
    if (!place.play) setPlaying(false);
  }

  /** Starts using new addresses, and lets the player continue at the same position. */
  function takeAccess(previous: Access | undefined, next: Access, hadFailed: boolean): void {
    const before = previous && partOf(previous, partNumber);
    const after = partOf(next, partNumber)!;
    setPartNumber(after.part_number);
    if (!before) {
      if (earlySeek.current) seekIn(next, earlySeek.current.positionMs, earlySeek.current.play);
      earlySeek.current = undefined;
      return;
    }
    const isSameFile = before.playback_url === after.playback_url;
    if (isSameFile && !hadFailed) return;
    const place = before.part_number === after.part_number ? localMs() : 0;
    pending.current ??= { localMs: place, play: playing };
    setLocalSeconds(pending.current.localMs / 1000);
    // The element loads a new address by itself. For the same address, `load()` is needed.
    if (isSameFile) element?.load();
  }

  const reading = useReplayAccess({ ...input, onAccessChange: takeAccess });
  const { access, loading, error } = reading;
  const part = access && partOf(access, partNumber);
  const index = part ? access.parts.indexOf(part) : 0;
  const offsetMs = access ? replayPartOffsets(access)[index]! : 0;
  const positionMs = offsetMs + localSeconds * 1000;
  const isReported = part !== undefined && !error;
  const announceSeek = usePlaybackReport(isReported ? positionMs : null, playing && isReported);

  function seekIn(within: Access, wantedMs: number, wantsPlay: boolean): void {
    const place = locateReplayPosition(within, wantedMs);
    const { part_number, playback_url } = within.parts[place.index]!;
    const isShown = element?.getAttribute('src') === playback_url;
    if (!isShown || element.readyState === HTMLMediaElement.HAVE_NOTHING) {
      enterPart(part_number, { localMs: place.localMs, play: wantsPlay });
      return;
    }
    pending.current = undefined;
    seekElement(element, place.localMs);
    setLocalSeconds(place.localMs / 1000);
    if (wantsPlay) play();
  }

  function seekTo(wantedMs: number, { play: wantsPlay = false } = {}): void {
    announceSeek();
    const newest = reading.newestAccess();
    if (newest) seekIn(newest, wantedMs, wantsPlay);
    else earlySeek.current = { positionMs: wantedMs, play: wantsPlay };
  }

  /** Requests new addresses, and continues at the same position. */
  function renew(wantsPlay: boolean): Promise<boolean> {
    savePosition(wantsPlay);
    return reading.renew();
  }

  return {
    ...reading,
    renew,
    /** The part that is playing. */
    part,
    index,
    offsetMs,
    position: positionMs / 1000,
    duration: access ? replayDuration(access) / 1000 : 0,
    localSeconds,
    playing,
    setPlaying,
    loading,
    savePosition,
    seekTo,
    /** Whether playback starts as soon as the file has loaded. */
    isAboutToPlay: () => pending.current?.play === true,
    stayPaused(): void {
      if (pending.current) pending.current.play = false;
    },
    /** Switches to the beginning of another part. */
    goToPart(next: number, wantsPlay: boolean): void {
      enterPart(access!.parts[next]!.part_number, { localMs: 0, play: wantsPlay });
    },
    /** Handles the `loadedmetadata` event: seeks to the stored position, and plays if that was requested. */
    onLoadedMetadata(): void {
      const place = pending.current;
      pending.current = undefined;
      if (!place) return;
      seekElement(element!, place.localMs);
      setLocalSeconds(place.localMs / 1000);
      if (place.play) play();
    },
    onTimeUpdate(): void {
      // While the element loads another file, its time is 0.
      if (!pending.current) setLocalSeconds(element!.currentTime);
    },
  };
}
