/*
 * Connects the recorder store to the body of the dock and places the dock on the page.
 * `useDockDrag` supplies the position and the pointer handlers; until the dock has been moved, the
 * classes from `restingPlace` set its height instead. The store is read through several narrow
 * selectors, so that only a change to a value used here renders the dock. The actions of the body
 * pass through `unlessDragged`, which drops a click that the drag hook wants suppressed.
 */
import { useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { soundStatus, isHeardByAudience } from '#features/recorderState/recordingStatus.ts';
import { cn } from '#ui/base/cn.ts';
import { aboveComposerClass } from '#ui/geometry/composerClearance.ts';
import { dockBottomGap } from '#ui/geometry/dockBottomGap.ts';
import { useDockDrag } from '#ui/geometry/useDockDrag.ts';
import { useFreeRoom } from '#ui/geometry/useFreeRoom.ts';
import { RecordingDockBody } from './RecordingDockBody.tsx';

/**
 * One shared array, so that the selector for the levels returns the same reference each time. A
 * new `[]` on each call would look like a change.
 */
const noLevels: number[] = [];

export interface FloatingRecordingDockProps {
  liftedForTabs: boolean;
  liftedForComposer: boolean;
  onRecordPage: boolean;
  mobile?: boolean;
  /** Opens the live view. */
  onOpen: () => void;
  /** Set while the dock fades out. */
  leaving: boolean;
}

/** Shows the dock at the place to which the user has dragged it. */
export function FloatingRecordingDock({
  liftedForTabs,
  liftedForComposer,
  onRecordPage,
  mobile = false,
  onOpen,
  leaving,
}: FloatingRecordingDockProps) {
  const frameRef = useRef<HTMLDivElement>(null);
  const { side, top, dragPoint, dragging, isClickSuppressed, handlers } = useDockDrag({
    frameRef,
    bottomGap: () => dockBottomGap({ onWidePage: 96, liftedForTabs, liftedForComposer }),
    defaultSide: 'left',
  });
  // A drag counts as a move even while `top` is still undefined, so the resting classes and the
  // reserved room go as soon as dragging begins.
  const isMoved = top !== undefined || dragging;
  // At first, the dock covers the end of the sidebar. Reserve room there, so that no link is hidden.
  useFreeRoom('--vl-dock-room', mobile || isMoved || side === 'right' ? undefined : '5.75rem');
  // The selector builds a new object on each call. `useShallow` compares the fields, so that equal
  // values cause no render.
  const recorder = useRecorderStore(
    useShallow(({ phase, resuming, microphone }) => ({
      phase,
      resuming,
      title: microphone?.label,
    })),
  );
  const sound = useRecorderStore(useShallow(soundStatus));
  const isPublic = useRecorderStore(isHeardByAudience);
  const elapsed = useRecorderStore((recorder) => recorder.elapsed);
  // Only the small dock shows the levels, which change many times a second.
  const levels = useRecorderStore(({ waveformLevels }) => (mobile ? waveformLevels : noLevels));
  // Asks about the drag when the click arrives, not when the dock renders, because the answer can
  // change in between.
  const unlessDragged = (act: () => unknown) => () => {
    if (!isClickSuppressed()) void act();
  };
  // Reads the actions without subscribing to them, so an action replaced in the store is picked up
  // at the next render.
  const { pauseRecording, resumeRecording, stopRecording } = useRecorderStore.getState();

  return (
    <div
      ref={frameRef}
      {...handlers}
      data-record-page={onRecordPage || undefined}
      data-mobile={mobile || undefined}
      data-leaving={leaving || undefined}
      style={dragPoint ? { ...dragPoint } : { top, [side]: 20 }}
      className={cn(
        'fixed z-70 flex touch-none items-center gap-0.5 rounded-full border border-line bg-panel/90 p-1 text-ink shadow-lg backdrop-blur-xl select-none',
        'transition-[opacity,translate] duration-180 motion-reduce:transition-none starting:translate-y-2 starting:opacity-0 data-leaving:translate-y-2 data-leaving:opacity-0',
        !isMoved && restingPlace(liftedForTabs, liftedForComposer),
        dragging ? 'cursor-grabbing' : 'cursor-grab',
      )}
    >
      <RecordingDockBody
        {...recorder}
        sound={sound}
        isPublic={isPublic}
        elapsed={elapsed}
        waveformLevels={levels}
        mobile={mobile}
        onOpen={unlessDragged(onOpen)}
        onTogglePause={unlessDragged(
          recorder.phase === 'paused' ? resumeRecording : pauseRecording,
        )}
        onStop={unlessDragged(() => stopRecording())}
      />
    </div>
  );
}

/**
 * Gives the bottom offset of a dock that has not been moved. The composer takes precedence over
 * the tabs. On a narrow page without a composer, the offset is the safe area plus 80px with tabs,
 * or plus 24px without. From `md` up, each case ends at `bottom-24`, which is 96px at the default
 * root size and matches `onWidePage` above.
 */
function restingPlace(liftedForTabs: boolean, liftedForComposer: boolean): string {
  if (liftedForComposer) return `${aboveComposerClass} md:bottom-24`;
  const low = liftedForTabs
    ? 'bottom-[calc(env(safe-area-inset-bottom)+80px)]'
    : 'bottom-[calc(env(safe-area-inset-bottom)+24px)]';
  return `${low} md:bottom-24`;
}
