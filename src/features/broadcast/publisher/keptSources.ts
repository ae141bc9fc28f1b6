/*
 * Remembers the sources of one broadcast at a time, so a choice never carries over to another.
 */
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';

/** The sources of a broadcast that are turned on again after a reload. */
interface KeptSources {
  hasCamera: boolean;
}

const lastSources = storedRecord('vorlane:broadcast-sources', (stored) =>
  isRecord(stored) ? stored : {},
);

export function readSources(broadcastId?: number): KeptSources {
  const stored = lastSources.read();
  // With broadcast 3 stored, asking for 4 or for no id gives `hasCamera: false`, even if the
  // camera was on.
  const isSame = broadcastId !== undefined && stored.broadcastId === broadcastId;
  return { hasCamera: isSame && stored.hasCamera === true };
}

export function keepSources(changes: Partial<KeptSources>, broadcastId?: number): void {
  lastSources.write({ ...readSources(broadcastId), ...changes, broadcastId });
}
