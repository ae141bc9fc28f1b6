import { useRecorderStore } from '../recorderStore.ts';

/** Adds a level to the picture of the last seconds. */
export const pushWaveformLevel = (level: number): void =>
  useRecorderStore.setState(({ waveformLevels }) => ({
    waveformLevels: [...waveformLevels.slice(-39), level],
  }));
