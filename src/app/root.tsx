/*
 * Mounts the React tree, either the whole client or the floating transcript, into the element
 * `root`. Both go through the same render function and have an error boundary around their
 * content. The client's providers surround the router and its companions, which are siblings, so
 * the companions stay mounted while pages change. Parts that not everyone needs are loaded
 * separately, depending on the session or the host.
 */
import { MotionConfig } from 'motion/react';
import { Component, type ReactNode, StrictMode, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { RouterProvider } from 'react-router/dom';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { ThemePreferencesProvider } from '#features/skins/themes/ThemePreferencesProvider.tsx';
import { isDesktopRuntime } from '#hosts/desktop/runtime.ts';
import { isNativeShell } from '#hosts/facts.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { showTooltips } from '#ui/base/tooltips.ts';
import { CrashScreen } from '#ui/page/CrashScreen.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { appRouter } from './router.ts';

interface Crash {
  failed: boolean;
  traceId: string;
}

/** Replaces the whole interface after an error outside the pages. */
class AppErrorBoundary extends Component<{ children: ReactNode }, Crash> {
  override state: Crash = { failed: false, traceId: '' };

  /**
   * React calls this while rendering, so it only computes the new state. The trace ID is read at
   * once and kept in the state, so that later requests don't change the one on the crash screen.
   */
  static getDerivedStateFromError = (): Crash => ({ failed: true, traceId: lastTraceId() });

  /**
   * Reporting is a side effect and therefore belongs here, after React has committed the crash
   * screen.
   */
  override componentDidCatch(failure: unknown): void {
    reportUnexpectedError(failure, 'fatal');
  }

  override render(): ReactNode {
    const { failed, traceId } = this.state;
    return failed ? <CrashScreen traceId={traceId} /> : this.props.children;
  }
}

/**
 * lazyPart receives the component itself, so the loader picks the named export from the module.
 */
const UpdatePrompt = lazyPart(
  'update-prompt',
  async () => (await import('#shell/updates/UpdatePrompt.tsx')).UpdatePrompt,
);

const NativeBackHandling = lazyPart(
  'native-back',
  async () => (await import('./nativeBack.ts')).NativeBackHandling,
);

const SignedInCompanions = lazyPart(
  'signed-in',
  async () => (await import('./SignedInCompanions.tsx')).SignedInCompanions,
);

/**
 * Selects just `authed`, so other changes of the session don't render this again. When it becomes
 * false, the companions are unmounted.
 */
function WhileSignedIn() {
  const authed = useAuthStore((session) => session.authed);
  return authed && <SignedInCompanions />;
}

/**
 * Reports to the native shell that this version of the client has started. Without the report, the shell returns to the
 * version before.
 */
function StartReport() {
  // In development, StrictMode mounts, unmounts and mounts again. The import settles only
  // afterwards, so the first run finds its own isMounted false and a single report is sent.
  useEffect(() => {
    let isMounted = true;
    void import('#features/updates/webBundle.ts').then(({ notifyWebBundleReady }) => {
      if (isMounted) void notifyWebBundleReady();
    });
    return () => {
      isMounted = false;
    };
  }, []);
  return null;
}

/**
 * The page must contain an element with the ID `root`, otherwise createRoot throws. Call this once
 * per window, because a second root on the same element would conflict with the first.
 */
function render(content: ReactNode): void {
  createRoot(document.getElementById('root')!).render(<StrictMode>{content}</StrictMode>);
  showTooltips(document);
}

/**
 * The error boundary encloses the theme and toast providers in order to catch their errors, too.
 * The crash screen is therefore rendered outside them and can't rely on their contexts.
 */
export function renderAppRoot(): void {
  const hasReleases = isNativeShell() || isDesktopRuntime();
  render(
    <MotionConfig reducedMotion="user">
      <AppErrorBoundary>
        <ThemePreferencesProvider>
          <ToastProvider>
            {isNativeShell() && <NativeBackHandling />}
            <RouterProvider router={appRouter} />
            <WhileSignedIn />
            {hasReleases && <UpdatePrompt />}
            {hasReleases && <StartReport />}
          </ToastProvider>
        </ThemePreferencesProvider>
      </AppErrorBoundary>
    </MotionConfig>,
  );
}

/** Renders the floating transcript of the desktop shell, which has a window of its own. */
export async function renderTranscriptWindowRoot(): Promise<void> {
  // The transcript is loaded before anything is rendered. If loading fails, the error boundary
  // doesn't exist yet, and the caller gets the rejected promise.
  const { default: Transcript } =
    await import('#features/live/floating/FloatingTranscriptRoot.tsx');
  render(
    <AppErrorBoundary>
      <Transcript />
    </AppErrorBoundary>,
  );
}
