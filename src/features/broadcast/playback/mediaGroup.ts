export interface MediaGroupState {
  muted: boolean;
  paused: boolean;
  /** Set when the browser doesn't play anything before the viewer has clicked. */
  blocked: boolean;
}

/** The view starts muted, because browsers play sound only after a click. */
export const startState: MediaGroupState = { muted: true, paused: false, blocked: false };

/** Playback resumes this many seconds before the end of the loaded stream. */
const edgeDistance = 0.1;

function goToLiveEdge(element: HTMLMediaElement): void {
  const { seekable } = element;
  if (seekable.length === 0) return;
  try {
    element.currentTime = Math.max(0, seekable.end(seekable.length - 1) - edgeDistance);
  } catch {
    // If the element can't seek, it continues where it was paused.
  }
}

/** Mutes and pauses all media elements of a live view together. */
export function mediaGroup(report: (state: MediaGroupState) => void) {
  let state = startState;
  const elements = new Set<HTMLMediaElement>();

  const change = (patch: Partial<MediaGroupState>) => report((state = { ...state, ...patch }));

  function play(element: HTMLMediaElement): void {
    element.muted = state.muted;
    if (state.paused) return element.pause();
    element.play().catch(({ name }: Error) => {
      const isRefused = name !== 'AbortError' && elements.has(element) && !state.paused;
      if (isRefused) change({ blocked: true });
    });
  }

  function setMuted(muted: boolean): void {
    change({ muted });
    for (const element of elements) element.muted = muted;
  }

  function setPaused(paused: boolean, except?: HTMLMediaElement): void {
    change({ paused });
    const others = [...elements].filter((element) => element !== except);
    for (const element of others) {
      if (paused) element.pause();
      else play(element);
    }
  }

  function register(element: HTMLMediaElement): () => void {
    elements.add(element);
    element.muted = state.muted;
    const listening = new AbortController();
    const on = (type: string, listener: () => void) =>
      element.addEventListener(type, listener, { signal: listening.signal });

    // iPhones show a fullscreen video in their own player. Its buttons must control all elements.
    let inSystemPlayer = false;
    on('webkitbeginfullscreen', () => void (inSystemPlayer = true));
    on('webkitendfullscreen', () => void (inSystemPlayer = false));
    on('volumechange', () => {
      if (element.muted === state.muted) return;
      if (inSystemPlayer) setMuted(element.muted);
      // Some browsers unmute an element when its source changes.
      else element.muted = state.muted;
    });
    on('pause', () => {
      if (inSystemPlayer && !state.paused) setPaused(true, element);
    });
    on('play', () => {
      if (inSystemPlayer && state.paused) setPaused(false, element);
      element.muted = state.muted;
      if (state.paused) element.pause();
    });
    return () => {
      listening.abort();
      elements.delete(element);
    };
  }

  return {
    play,
    register,

    /** Pauses all elements, or resumes them at the live picture. */
    togglePaused(): void {
      const paused = !state.blocked && !state.paused;
      change({ blocked: false });
      if (!paused) elements.forEach(goToLiveEdge);
      setPaused(paused);
    },

    async toggleMuted(startAudio: () => Promise<void>): Promise<void> {
      setMuted(!state.muted);
      if (state.muted) return;
      if (!state.paused) elements.forEach(play);
      try {
        await startAudio();
      } catch {
        change({ blocked: true });
      }
    },
  };
}
