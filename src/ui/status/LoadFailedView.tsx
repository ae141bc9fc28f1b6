/*
 * Sorts a failure into a kind from its cause and the network state, and derives the text, the
 * picture and the possible actions from that kind. If a retry can help, the whole view is one
 * button; otherwise it is a plain status element. A click and the return of the network start the
 * same `retry`, whose progress drives the busy state.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { cn } from '#ui/base/cn.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import type { StateArtKind } from '#ui/motion/stateArt.ts';
import { StateArt } from '#ui/motion/StateArt.tsx';
import { ErrorNotice } from './ErrorNotice.tsx';
import { isRetryableLoadFailure, loadFailureKind } from './loadFailure.ts';
import { useRetry } from './useRetry.ts';

interface LoadFailedViewProps {
  /** The message if `cause` gives no more precise reason. */
  message?: string;
  cause?: unknown;
  /** Called when the user retries, and when the network is back. Ignored if a retry can't help. */
  onRetry?: () => unknown;
  variant?: 'block' | 'inline';
  art?: StateArtKind;
  className?: string;
  /** Also shows the error message of `cause` above the view. */
  toastError?: boolean;
}

/** Shown in place of content that could not be loaded. Says why loading failed. */
export function LoadFailedView({
  message,
  cause,
  onRetry,
  variant = 'block',
  art = 'load-failed',
  className,
  toastError = false,
}: LoadFailedViewProps) {
  const { t } = useTranslation();
  const online = useOnlineState();
  const [retrying, retry] = useRetry(onRetry);
  const kind = loadFailureKind({ cause, online });
  // After a 404 this is false while online, but true while offline, because being offline outranks
  // the cause.
  const canRetry = onRetry !== undefined && isRetryableLoadFailure(kind);

  // Starts with the current state, so that a view that first appears while online doesn't retry by
  // itself.
  const wasOnline = useRef(online);
  // Reads `canRetry` from the latest render. When the network returns after a 404, the kind is
  // already `not-found` again, so nothing is retried.
  const retryOnReturn = useEffectEvent(() => {
    if (canRetry) void retry();
  });
  // Depends on `online` alone, so a new `cause` or `onRetry` can't trigger a retry.
  useEffect(() => {
    if (online && !wasOnline.current) retryOnReturn();
    wasOnline.current = online;
  }, [online]);

  const text = {
    offline: t('common.offlineTitle'),
    'not-found': t('common.contentNotFound'),
    locked: t('common.contentForbidden'),
    'load-failed': message ?? t('common.loadFailed'),
  }[kind];
  // Shared by the button and the status element, so both look alike and expose the kind in
  // `data-kind`.
  const look = {
    className: cn('vl-load-failed', variant === 'inline' && 'vl-load-failed--inline', className),
    'data-kind': kind,
  };
  const content = (
    <>
      <StateArt
        kind={kind === 'load-failed' ? art : kind}
        size={variant === 'inline' ? 'sm' : 'md'}
        className="vl-load-failed__art"
      />
      <span className="vl-load-failed__copy">
        <span>{text}</span>
        {canRetry && (
          <span className="vl-load-failed__hint">
            <AnimatedIcon kind="refresh" size={13} strokeWidth={2.2} busy={retrying} />
            {t(online ? 'common.tapToRetry' : 'common.offlineAutoRetry')}
          </span>
        )}
      </span>
    </>
  );
  return (
    <>
      {toastError && cause !== undefined && (
        <ErrorNotice message={errorMessage(cause)} onRetry={canRetry ? onRetry : undefined} />
      )}
      {canRetry ? (
        <button
          {...look}
          type="button"
          aria-busy={retrying}
          aria-disabled={retrying}
          onClick={() => void retry()}
        >
          {content}
        </button>
      ) : (
        <output {...look}>{content}</output>
      )}
    </>
  );
}
