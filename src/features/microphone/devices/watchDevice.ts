import { isRealMicrophoneId, listMicrophones, type MicrophoneDevice } from './devices.ts';

const checkIntervalMs = 1000;
/** Some systems mute a microphone for a short time while they switch to another one. */
const muteReportDelayMs = 2000;

function isReplaced(track: MediaStreamTrack, { deviceId, label }: MicrophoneDevice): boolean {
  if (!isRealMicrophoneId(deviceId)) return false;
  const current = track.getSettings().deviceId;
  return (!!current && current !== deviceId) || (track.label !== '' && track.label !== label);
}

export interface MicrophoneListener {
  /** Called once when the microphone is missing or was replaced. */
  onLost(): void;
  /**
   * Called with `true` when the user has muted the microphone, and then with `false` when there is sound again or the
   * watch ends.
   */
  onMuted?(isMuted: boolean): void;
}

/** Watches the microphone of an open stream. Returns a function that ends the watch. */
export function watchMicrophoneDevice(
  stream: MediaStream,
  device: MicrophoneDevice,
  { onLost, onMuted }: MicrophoneListener,
): () => void {
  const track = stream.getAudioTracks()[0];
  if (!track) return () => undefined;
  const watching = new AbortController();
  const { signal } = watching;
  let muteTimer: ReturnType<typeof setTimeout> | undefined;
  let isMuted = false;

  const reportMuted = (muted: boolean) => {
    clearTimeout(muteTimer);
    if (isMuted === muted) return;
    isMuted = muted;
    onMuted?.(muted);
  };
  const stop = () => {
    watching.abort();
    clearInterval(checkTimer);
    reportMuted(false);
  };
  const lose = () => {
    if (signal.aborted) return;
    stop();
    onLost();
  };
  const check = () => {
    if (track.readyState === 'ended' || isReplaced(track, device)) lose();
  };
  const awaitUnmute = () => {
    clearTimeout(muteTimer);
    muteTimer = setTimeout(reportMuted, muteReportDelayMs, true);
  };
  const checkList = async () => {
    if (isRealMicrophoneId(device.deviceId)) {
      // If the list can't be read, assume that the microphone is still there.
      const listed = await listMicrophones().catch(() => undefined);
      if (listed?.every(({ deviceId }) => deviceId !== device.deviceId)) return lose();
    }
    check();
  };

  const checkTimer = setInterval(check, checkIntervalMs);
  track.addEventListener('ended', lose, { signal });
  track.addEventListener('mute', awaitUnmute, { signal });
  track.addEventListener(
    'unmute',
    () => {
      reportMuted(false);
      check();
    },
    { signal },
  );
  navigator.mediaDevices.addEventListener('devicechange', checkList, { signal });
  if (track.muted) awaitUnmute();
  queueMicrotask(check);
  return stop;
}
