/*
 * Shows the microphone button of a text field and ties it to a dictation session. `useDictation`
 * supplies the status and the actions, and the label, icon, colour and ring all follow from that
 * status. Clicks and the keys of `useHoldToTalk` act on the same session. A second button appears
 * as long as `revert` is available. The ring only displays the time: its end doesn't stop the
 * recording.
 */
import type { MouseEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AudioLinesIcon, MicIcon, Undo2Icon } from '#ui/icons/icons.ts';
import { Announcement } from '#ui/status/Announcement.tsx';
import { canDictate } from './capabilities.ts';
import type { DictationStatus } from './session.ts';
import { type DictationTarget, useDictation } from './useDictation.ts';
import { useHoldToTalk } from './useHoldToTalk.ts';

interface DictationRingProps {
  status: DictationStatus;
  maxDurationMs: number;
}

/**
 * Draws a spinning arc while the microphone opens, and then a ring that shrinks until the maximum duration is reached.
 */
function DictationRing({ status, maxDurationMs }: DictationRingProps) {
  if (status !== 'connecting' && status !== 'recording') return null;
  const waits = status === 'connecting';
  // The dashes count in hundredths of the circle because `pathLength` is 100: '25 75' draws a
  // quarter, and 100 the whole. The key makes React mount a new circle when recording begins, so
  // that the offset starts from 0. With a maximum of 60_000 ms, half of the ring is left after 30
  // seconds.
  return (
    <svg
      viewBox="0 0 36 36"
      fill="none"
      aria-hidden
      className="pointer-events-none absolute -inset-0.5 -rotate-90 text-danger"
    >
      <circle
        key={status}
        cx="18"
        cy="18"
        r="17"
        pathLength={100}
        stroke="currentColor"
        strokeWidth="1.5"
        strokeLinecap="round"
        strokeDasharray={waits ? '25 75' : 100}
        style={waits ? undefined : { transitionDuration: `${maxDurationMs}ms` }}
        className={
          waits
            ? 'origin-center animate-spin'
            : 'transition-[stroke-dashoffset] ease-linear [stroke-dashoffset:100] starting:[stroke-dashoffset:0]'
        }
      />
    </svg>
  );
}

export interface VoiceDictationButtonProps extends DictationTarget {
  /** Called when the user starts or stops with a click, but not when they hold a key to talk. */
  onClick?: (event: MouseEvent) => void;
}

const look = 'vl-reach relative size-8 rounded-full transition-colors hover:bg-surface';

/**
 * The hint while recording depends on how the user talks: someone who holds a key must release it,
 * others click. Connecting has the same label as idle.
 */
function labelKey(status: DictationStatus, isHeld: boolean) {
  if (status === 'processing') return 'dictation.processing';
  if (status !== 'recording') return 'dictation.pressToTalk';
  return isHeld ? 'dictation.releaseToFinish' : 'dictation.clickToFinish';
}

/**
 * Connecting and processing share the spinner, so only the label tells them apart.
 */
function Glyph({ status }: { status: DictationStatus }) {
  if (status === 'idle') return <MicIcon size={17} />;
  return status === 'recording' ? <AudioLinesIcon size={17} /> : <Spinner size={16} />;
}

/**
 * Starts and stops dictation into a text field. Renders nothing if the service doesn't support dictation for the
 * `scene`.
 */
export function VoiceDictationButton({ onClick, ...target }: VoiceDictationButtonProps) {
  const { t } = useTranslation();
  // `target` holds all props except `onClick`, which stays with the button.
  const dictation = useDictation(target);
  const { capabilities, status, start, stop, revert } = dictation;
  const { held, buttonKeys } = useHoldToTalk(dictation, target.inputRef);
  // This return must stay below the hooks, because React needs the same hooks in each render. It
  // also hides the button until the capabilities are there.
  if (!capabilities || !canDictate(capabilities, target.scene)) return null;

  const isIdle = status === 'idle';
  const toggle = ignoreDoubleClick(() => {
    // A click can move the focus to the button, so give it back to the field, on start and stop
    // alike.
    target.inputRef?.current?.focus();
    // Every status but idle leads to `stop`, so a click while the microphone still opens ends that
    // attempt. During processing, the button is disabled.
    if (isIdle) start();
    else stop();
  });
  return (
    <span className="inline-flex items-center gap-1">
      <Announcement text={status === 'recording' ? t('ui2.live.listening') : ''} />
      {revert && (
        <IconButton
          aria-label={t('dictation.revertToRaw')}
          className={cn(look, 'text-muted')}
          onClick={revert}
        >
          <Undo2Icon size={16} />
        </IconButton>
      )}
      <IconButton
        {...buttonKeys}
        aria-label={t(labelKey(status, held))}
        aria-pressed={!isIdle}
        disabled={target.disabled || status === 'processing'}
        className={cn(look, isIdle ? 'text-muted' : 'text-danger')}
        onClick={(event) => {
          // The caller's handler runs first, and outside `ignoreDoubleClick`, so that wrapper
          // doesn't filter its clicks.
          onClick?.(event);
          toggle(event);
        }}
      >
        <Glyph status={status} />
        <DictationRing status={status} maxDurationMs={capabilities.max_duration_ms} />
      </IconButton>
    </span>
  );
}
