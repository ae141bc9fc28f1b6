import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { buildConfig } from '#base/buildConfig.ts';
import { preloadWhenIdle } from '#base/preloadWhenIdle.ts';
import { afterUserBlocking } from '#base/userBlocking.ts';
import { knowledgeFoldersApi } from '#features/knowledge/api.ts';
import { LiveRecordingBar } from '#features/live/session/LiveRecordingBar.tsx';
import { CaptureComposer } from '#features/moments/compose/CaptureComposer.tsx';
import { composeModes } from '#features/moments/compose/composeModes.ts';
import captureWorkletUrl from '#features/realtime/audio/captureWorklet.ts?worker&url';
import { prepareRecorder } from '#features/recorderState/actions.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isLiveSessionVisible } from '#features/recording/liveSessionVisibility.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { RecordingPermissionGuideSheet } from './RecordingPermissionGuideSheet.tsx';
import { type RecordHomeModel, useRecordHome } from './useRecordHome.ts';
import { WorkspaceHome } from './WorkspaceHome.tsx';

/**
 * Moves the focus to the page's main area when the view that had the focus is replaced. Otherwise, keyboard users would
 * start at the top of the document again.
 */
function useFocusInNextView(view: string): void {
  useOnChange(view, () => {
    if (document.activeElement !== document.body) return;
    document.getElementById('vl-main')?.focus({ preventScroll: true });
  });
}

const StandaloneHome = lazyPart(
  'standalone-home',
  async () => (await import('./StandaloneHome.tsx')).StandaloneHome,
);
/** Shown while the live view is loading, because the recording may start earlier. */
const RecordingAlone = () => (
  <div className="mx-auto w-full max-w-7xl p-3 md:p-6">
    <LiveRecordingBar variant="toolbar" />
  </div>
);
const LiveSessionView = lazyPart(
  'live-session',
  async () => (await import('#features/live/LiveSessionView.tsx')).default,
  RecordingAlone,
);
const RemoteLiveSessionView = lazyPart(
  'remote-live-session',
  async () => (await import('#features/live/remote/RemoteLiveSessionView.tsx')).default,
);

/** Loads what a press on "Record" needs first. On a slow network, it would otherwise wait for everything else. */
function preloadParts(): void {
  const first = Promise.allSettled([
    // The audio thread loads this file when a recording starts, and then finds it in the browser's cache.
    fetch(captureWorkletUrl),
    prepareRecorder(),
  ]);
  const later = [
    // The other parts wait until these have loaded.
    () => first,
    LiveSessionView.preload,
    RemoteLiveSessionView.preload,
  ];
  later.forEach(preloadWhenIdle);
}

function ComposeSheets({ home }: { home: RecordHomeModel }) {
  const { mode: openMode, setMode, busy, submitCompose } = home;
  const wasOpened = useWasTrue(openMode !== 'audio');
  const folders = useLoaded(openMode === 'audio' ? undefined : openMode, () =>
    knowledgeFoldersApi.listKnowledgeFolders(),
  );
  if (!wasOpened) return null;
  return composeModes.map(({ mode }) => (
    <CaptureComposer
      key={mode}
      mode={mode}
      open={openMode === mode}
      onClose={() => setMode('audio')}
      busy={busy}
      folders={folders.value ?? []}
      foldersError={folders.error}
      onRetryFolders={folders.error === undefined ? undefined : folders.reload}
      onSubmit={submitCompose}
    />
  ));
}

/** The page on which the user starts a recording. It also shows a recording while it runs here or on another device. */
export default function RecordPage() {
  const { t } = useTranslation();
  const { inWorkspace } = useFrameContext();
  const home = useRecordHome();
  useEffect(() => afterUserBlocking(preloadParts), []);
  const mobile = buildConfig.target === 'shell' || !home.isDesktop;
  const isLive = useRecorderStore((recorder) => isLiveSessionVisible(recorder, mobile));
  const { session, producerMissing, dismiss, finish } = home.remoteRecording;
  // When the user opens the record page again, close the view of another device's recording.
  useOnChange(useLocation().key, () => session && dismiss());
  useFocusInNextView(isLive ? 'live' : session ? 'remote' : 'home');
  if (isLive) return <LiveSessionView />;

  if (session) {
    return (
      <RemoteLiveSessionView
        session={session}
        producerMissing={producerMissing}
        onEnded={home.handleRemoteEnded}
        onExit={dismiss}
        onGone={() => finish(session.summary_run.run_id)}
      />
    );
  }
  return (
    <>
      {inWorkspace ? <WorkspaceHome home={home} /> : <StandaloneHome home={home} />}
      <ComposeSheets home={home} />
      <RecordingPermissionGuideSheet
        guide={home.guide}
        continueLabel={t('record.guide.continueRecording')}
      />
      {home.guide.miniProgramConsentDialog}
    </>
  );
}
