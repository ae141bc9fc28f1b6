import { createStore } from 'zustand';
import { hearAlone } from '#base/hearAlone.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import type {
  ConferenceReplayAccessRecord,
  ConferenceReplayPart,
} from '#models/conferences/replayAccess.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { mergeReplayAccess } from './mergeReplayAccess.ts';
import type { ReplayMode } from './replayMode.ts';
import { locateReplayPosition } from './timeline.ts';

interface ReplayState {
  /**
   * Whether the addresses of the files are known and work. With `ready`, `loading` and `notRefreshed`, the known
   * addresses work. With `renewing` and `failed`, they don't, so the next response replaces them.
   */
  addresses: 'ready' | 'loading' | 'notRefreshed' | 'renewing' | 'failed';
  access?: ConferenceReplayAccessRecord;
  /** The file that is played. */
  part?: ConferenceReplayPart;
  /**
   * The position in that file. While the file loads, playback will begin there. Before the files are known, this is the
   * position in the whole recording.
   */
  seconds: number;
  /** What the user wants, also while a file loads or after an error. */
  shouldPlay: boolean;
  /** Undefined while the player isn't on the page. */
  element?: HTMLMediaElement;
}

interface ReplayCallbacks {
  loadAccess: () => Promise<ConferenceReplayAccessRecord>;
  /** Called when the replay can't be played. */
  onPlaybackError: () => void;
  /** Called when the browser refuses to play. */
  onBlocked: () => void;
}

/** Finds the current file and position among new files. */
function placeIn(access: ConferenceReplayAccessRecord, { part, seconds }: ReplayState) {
  if (!part) {
    const { index, localMs } = locateReplayPosition(access, seconds * 1000);
    return { part: access.parts[index]!, seconds: localMs / 1000 };
  }
  const same = access.parts.find(({ part_number }) => part_number === part.part_number);
  return same ? { part: same, seconds } : { part: access.parts[0]!, seconds: 0 };
}

/** Whether the addresses of the files may no longer work. */
const hasExpired = ({ expires_at }: ConferenceReplayAccessRecord) =>
  Date.parse(expires_at) <= Date.now();

type MediaEvent = { currentTarget: HTMLMediaElement };

/** Plays several files as one recording, and requests new addresses when the old ones no longer work. */
export function replayPlayback(
  mode: ReplayMode,
  { loadAccess, onPlaybackError, onBlocked }: ReplayCallbacks,
) {
  const store = createStore<ReplayState>(() => ({
    addresses: 'loading',
    seconds: 0,
    shouldPlay: false,
  }));
  const { getState: state, setState: change } = store;
  /**
   * Whether the element has loaded the current file and is at `seconds`. Until then, its time and its `pause` events
   * mean nothing.
   */
  let isPlaced = false;
  let newestRequest = 0;
  /**
   * Set when new addresses were requested after an error. After the next error, the user has to retry. Each file of a
   * video has its own attempt.
   */
  let hasRenewed = false;
  let hiddenAt = Infinity;

  const doAddressesWork = () => !['renewing', 'failed'].includes(state().addresses);

  function loadFile(): void {
    isPlaced = false;
    const { element, part } = state();
    if (!element || !part || !doAddressesWork()) return;
    // Setting `src` loads the file again, even if the address is the same.
    element.src = part.playback_url;
    // Browsers that save data load a file only when it is played.
    if (state().shouldPlay) start(element);
  }

  function openPart(part: ConferenceReplayPart, seconds: number, shouldPlay: boolean): void {
    if (mode === 'video') hasRenewed = false;
    change({ part, seconds, shouldPlay });
    loadFile();
  }

  function nextPart(): ConferenceReplayPart | undefined {
    const { access, part } = state();
    return access!.parts[access!.parts.indexOf(part!) + 1];
  }

  function start(element: HTMLMediaElement): void {
    const next = nextPart();
    // At the end of a file, `play` would return to the beginning of that file.
    if (element.ended && next) return openPart(next, 0, true);
    const { src } = element;
    element.play().catch((failure: unknown) => {
      // A file that can't be played also causes an `error` event.
      if (isAbortError(failure) || element.error || element.src !== src) return;
      change({ shouldPlay: false });
      onBlocked();
    });
  }

  /** Stores the exact position. The last `timeupdate` event may be a quarter of a second old. */
  function savePosition(): void {
    const { element } = state();
    if (element && isPlaced) change({ seconds: element.currentTime });
  }

  /** Keeps the position until there are new addresses, because the known ones no longer work. */
  function dropAddresses(addresses: 'renewing' | 'failed'): void {
    savePosition();
    isPlaced = false;
    change({ addresses });
  }

  function fail(): void {
    dropAddresses('failed');
    state().element?.pause();
    onPlaybackError();
  }

  /** Uses new addresses. Playback is interrupted only if the address of the current file has changed or didn't work. */
  function takeAccess(answered: ConferenceReplayAccessRecord): void {
    savePosition();
    const previous = state();
    const isInterrupted = !doAddressesWork();
    const access = isInterrupted ? answered : mergeReplayAccess(previous.access, answered);
    const resumeAt = placeIn(access, previous);
    change({ access, addresses: 'ready', ...resumeAt });
    if (isInterrupted || resumeAt.part.playback_url !== previous.part?.playback_url) loadFile();
  }

  /** Requests the addresses. Only the newest request counts, whatever caused it. */
  async function load(): Promise<void> {
    newestRequest += 1;
    const request = newestRequest;
    change({ addresses: doAddressesWork() ? 'loading' : 'renewing' });
    try {
      const answered = await loadAccess();
      if (request === newestRequest) takeAccess(answered);
    } catch {
      if (request !== newestRequest) return;
      if (state().access && doAddressesWork()) change({ addresses: 'notRefreshed' });
      else fail();
    }
  }

  /** Requests new addresses, and continues at the same position. */
  async function retry(): Promise<void> {
    if (state().addresses === 'renewing') return;
    dropAddresses('renewing');
    await load();
  }

  function play(): void {
    const { access, addresses, element } = state();
    change({ shouldPlay: true });
    const isExpired = mode === 'video' && element?.paused && hasExpired(access!);
    if (addresses === 'failed' || element?.error || isExpired) void retry();
    else if (element && doAddressesWork()) start(element);
  }

  function pause(): void {
    change({ shouldPlay: false });
    state().element?.pause();
  }

  /** Moves to a position in the whole recording. The player pauses if this position is in another file. */
  function seekTo(positionMs: number, { play: wantsPlay = false } = {}): void {
    const { access, part, element } = state();
    if (!access) return change({ seconds: positionMs / 1000, shouldPlay: wantsPlay });
    const { index, localMs } = locateReplayPosition(access, positionMs);
    const seconds = localMs / 1000;
    const next = access.parts[index]!;
    if (next !== part) openPart(next, seconds, wantsPlay);
    else {
      change({ seconds });
      if (element && isPlaced) element.currentTime = seconds;
    }
    if (wantsPlay) play();
  }

  /** Requests new addresses after an error, or reports the error if they can't help. */
  function mediaError(): void {
    const { access, addresses, element } = state();
    if (addresses === 'renewing') return;
    const { MEDIA_ERR_ABORTED, MEDIA_ERR_DECODE, MEDIA_ERR_SRC_NOT_SUPPORTED } = MediaError;
    const code = element?.error?.code;
    if (code === MEDIA_ERR_ABORTED) return change({ shouldPlay: false });
    // The service replaces the sound file after a broadcast, so new addresses can help the sound after every error.
    const isUnplayable =
      mode === 'video' &&
      (code === MEDIA_ERR_DECODE || (code === MEDIA_ERR_SRC_NOT_SUPPORTED && !hasExpired(access!)));
    if (isUnplayable || hasRenewed) return fail();
    hasRenewed = true;
    void retry();
  }

  function continueAfterPart(): void {
    const next = nextPart();
    // The user may also have moved a paused replay to the end of the file. It then stays paused.
    if (next) return openPart(next, 0, state().shouldPlay);
    change({ shouldPlay: false });
    if (mode === 'audio') seekTo(0);
  }

  /** Takes the element into use. It is `null` when the player is hidden or removed. */
  function attach(element: HTMLMediaElement | null): void {
    const { element: previous } = state();
    change({ element: element ?? undefined });
    if (!element) {
      hiddenAt = Date.now();
      previous?.pause();
      return;
    }
    if (!isStillWanted('continue', hiddenAt)) change({ shouldPlay: false });
    if (!isPlaced || !element.src) loadFile();
  }

  /**
   * The handlers for the element's events. When the player is hidden, its last events arrive after the state has lost
   * the element, so use the element of the event.
   */
  const events = {
    onPlay({ currentTarget }: MediaEvent): void {
      hearAlone(currentTarget);
      change({ shouldPlay: true });
    },
    onPause({ currentTarget }: MediaEvent): void {
      // At the end of a file, the element pauses by itself.
      if (isPlaced && !currentTarget.ended) change({ shouldPlay: false });
    },
    onLoadedMetadata({ currentTarget }: MediaEvent): void {
      const { element, seconds, shouldPlay } = state();
      // A hidden player must not play. `attach` loads the file again when the player is back.
      if (!element) return;
      isPlaced = true;
      currentTarget.currentTime = seconds;
      if (shouldPlay) start(currentTarget);
    },
    onTimeUpdate({ currentTarget }: MediaEvent): void {
      if (isPlaced) change({ seconds: currentTarget.currentTime });
    },
    onEnded: continueAfterPart,
    onError: mediaError,
  };

  return {
    store,
    load,
    /** Ignores the response to the current request. */
    cancelLoad: () => void (newestRequest += 1),
    retry,
    play,
    pause,
    seekTo,
    mediaError,
    attach,
    events,
  };
}
