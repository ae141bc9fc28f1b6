/*
 * Catches errors thrown while the tree below renders, reports them as fatal and shows the crash
 * screen instead. Nothing here sets failed back, so the crash screen stays for as long as this
 * boundary is mounted.
 */
import { Component, type ReactNode } from 'react';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { CrashScreen } from '#ui/page/CrashScreen.tsx';

interface Crash {
  failed: boolean;
  traceId: string;
}

/** Replaces the whole interface when a part outside the pages fails. */
export class AppErrorBoundary extends Component<{ children: ReactNode }, Crash> {
  override state: Crash = { failed: false, traceId: '' };

  /**
   * The trace id is copied into the state at the moment of failure, so that later requests can't
   * change the one on screen.
   */
  static getDerivedStateFromError = (): Crash => ({ failed: true, traceId: lastTraceId() });

  override componentDidCatch(failure: unknown): void {
    reportUnexpectedError(failure, 'fatal');
  }

  override render(): ReactNode {
    const { failed, traceId } = this.state;
    return failed ? <CrashScreen traceId={traceId} /> : this.props.children;
  }
}
