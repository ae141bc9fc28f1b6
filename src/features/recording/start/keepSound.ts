import { isStillWanted } from '#base/isStillWanted.ts';
import { noteRecorded } from '#features/continuity/noteRecorded.ts';
import { pauseRecording } from '../control/pause.ts';
import { showSoundGaps } from '../control/showSoundGaps.ts';
import type { PreparedTake } from '../take/take.ts';

/** Stores how much has been recorded, so that another page can continue to count from there. */
function storeRecordedTime({ clock, managed }: PreparedTake): void {
  try {
    if (managed) noteRecorded(managed, clock.offsetMs + clock.elapsedSeconds * 1000);
  } catch {
    // The disk may be full, or another page may have taken over the recording. The recording continues without the
    // stored time.
  }
}

/** Stores the sound of an encoder that delivers it every second. */
function keepEachSecond(take: PreparedTake): void {
  const { encoder, copies, clock, managed } = take;
  if (managed) {
    managed.sound.frames.isFileOnDisk = () => copies.isOnDisk;
    managed.sound.frames.canRecordOnFullDisk = () => copies.isOnDisk || copies.memory.isWhole;
  }
  const showGap = showSoundGaps(take);
  clock.onLeftOut = (ms) => {
    copies.pieces?.clock.leaveOut(ms);
    showGap(ms);
  };
  encoder.ondataavailable = ({ data }) => {
    // After a long sleep of the device, the user may have left the meeting, so the recording pauses.
    const { lastSoundAt } = clock;
    const hasSlept = take.phase === 'recording' && !isStillWanted('continue', lastSoundAt);
    clock.addSound(data.size);
    copies.add(data);
    storeRecordedTime(take);
    if (hasSlept) pauseRecording('sleep', lastSoundAt);
  };
}

/** Stores the file of the phone's own recorder, which delivers it at the end and keeps the sound itself until then. */
function keepPhoneFile({ encoder, copies, managed }: PreparedTake): void {
  if (managed) managed.sound.frames.isFileOnDisk = () => true;
  encoder.ondataavailable = ({ data }) => copies.add(data);
}

/** Stores everything that the encoder delivers from now on. */
export function keepSound(take: PreparedTake): void {
  if (take.sound?.phone) keepPhoneFile(take);
  else keepEachSecond(take);
}
