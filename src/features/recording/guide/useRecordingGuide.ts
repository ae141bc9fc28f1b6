import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { openPermissionSettings } from '#features/microphone/devices/permissions.ts';
import { readRecordingPermissionSnapshot } from '#features/microphone/devices/permissionSnapshot.ts';
import {
  hasMicrophoneAccess,
  type PermissionKind,
  type RecordingPermissionSnapshot,
} from '#features/microphone/devices/permissionStates.ts';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';
import { captureErrorMessage } from '#features/microphone/errorMessage.ts';
import { isRecordingGuideSeen, rememberRecordingGuide } from './guideSeen.ts';
import { requestGuidePermission, requestMissingPermissions } from './requestGuidePermission.ts';
import { useMiniProgramRecordingConsent } from './useMiniProgramRecordingConsent.tsx';

type Snapshot = RecordingPermissionSnapshot;

/** An action that waits for the guide. `askedAt` is the time of the user's last press. */
type AskedFor = (askedAt: number) => unknown;

export interface RecordingGuide {
  open: boolean;
  busy: boolean;
  /** The message for the user. */
  error?: string;
  /** Undefined until the permissions have been read. */
  snapshot?: Snapshot;
  show: () => Promise<void>;
  /** Closes the guide, and drops the action that waits for it. */
  close: () => void;
  /** Remembers that the user has completed the guide, and runs the action that waits for it. */
  complete: () => void;
  /** Runs the action at once, or after the user has completed the guide. */
  beforeFirstRecording: (action: AskedFor) => void;
  miniProgramConsentDialog: ReactNode;
  refresh: () => Promise<Snapshot>;
  /** Requests all missing permissions, and returns the new state of all permissions. */
  requestRequired: () => Promise<Snapshot>;
  requestMicrophone: () => Promise<Snapshot>;
  requestNotifications: () => Promise<Snapshot>;
  requestStorage: () => Promise<Snapshot>;
  openSettings: (kind: 'microphone' | 'system-audio') => Promise<boolean>;
}

/** Guides the user through the permissions before the first recording. */
export function useRecordingGuide(userId?: string | number): RecordingGuide {
  const consent = useMiniProgramRecordingConsent();
  const [open, setOpen] = useState(false);
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<string>();
  const [snapshot, setSnapshot] = useState<Snapshot>();
  const waiting = useRef<AskedFor>(undefined);

  const refresh = useCallback(async () => {
    const fresh = await readRecordingPermissionSnapshot();
    setSnapshot(fresh);
    return fresh;
  }, []);
  useEffect(() => void readRecordingPermissionSnapshot().then(setSnapshot), []);

  // The user may have changed a permission in the system's settings.
  useEffect(() => {
    if (!open) return undefined;
    const listening = new AbortController();
    onFocusOrReconnect(() => void refresh(), listening.signal);
    return () => listening.abort();
  }, [open, refresh]);

  async function request(work: (snapshot: Snapshot) => Promise<Snapshot>): Promise<Snapshot> {
    setBusy(true);
    setError(undefined);
    try {
      const newSnapshot = await work(await readRecordingPermissionSnapshot());
      setSnapshot(newSnapshot);
      return newSnapshot;
    } catch (failure) {
      setError(captureErrorMessage(failure));
      return await refresh();
    } finally {
      setBusy(false);
    }
  }
  const requestOne = (kind: PermissionKind) => () =>
    request(async (snapshot) => (await requestGuidePermission(snapshot, kind)).snapshot);

  async function show(): Promise<void> {
    setError(undefined);
    await refresh();
    setOpen(true);
  }

  function close(): void {
    waiting.current = undefined;
    setError(undefined);
    setOpen(false);
  }

  function complete(): void {
    if (userId !== undefined) rememberRecordingGuide(userId);
    const action = waiting.current;
    close();
    void action?.(Date.now());
  }

  /**
   * Runs the action, if necessary after the guide. On Android, the guide is shown whenever the permission is missing.
   */
  async function runOnceAllowed(action: AskedFor): Promise<void> {
    const askedAt = Date.now();
    const isAllowed =
      recordingHostKind() === 'android'
        ? hasMicrophoneAccess(await request((snapshot) => Promise.resolve(snapshot)))
        : userId === undefined || isRecordingGuideSeen(userId);
    if (isAllowed) return void action(askedAt);
    waiting.current = action;
    await show();
  }

  return {
    open,
    busy,
    error,
    snapshot,
    show,
    close,
    complete,
    beforeFirstRecording: (action) => consent.beforeRecording(() => runOnceAllowed(action)),
    miniProgramConsentDialog: consent.dialog,
    refresh,
    requestRequired: () => request(requestMissingPermissions),
    requestMicrophone: requestOne('microphone'),
    requestNotifications: requestOne('notifications'),
    requestStorage: requestOne('storage'),
    openSettings: openPermissionSettings,
  };
}
