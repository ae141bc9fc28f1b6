/*
 * Draws a record card whose content and behaviour come from the props: the centred button calls
 * `onRecord`, and the caller supplies the settings button, hint and toolbar as nodes. The active
 * skin decides the layout and may replace the button's artwork. The component holds no state, so
 * the caller must pass a new label when recording starts or ends.
 */
import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';

interface DemoRecordControlProps {
  label: string;
  /** The name of the record button for screen readers. */
  actionLabel: string;
  onRecord: () => void;
  disabled?: boolean;
  /**
   * Changes only the state that the skin slots receive. It does not block the button, so a caller
   * that wants no second click must also set `disabled`.
   */
  starting?: boolean;
  /** A button that places itself in the upper corner of the card. */
  settings: ReactNode;
  hint?: ReactNode;
  toolbar: ReactNode;
}

/** Shows the card with the record button, and beside it the small figure that some skins draw. */
export function DemoRecordControl({
  label,
  actionLabel,
  onRecord,
  disabled = false,
  starting = false,
  settings,
  hint,
  toolbar,
}: DemoRecordControlProps) {
  // Tests whether the key exists, before the layout is chosen. A skin with this slot gets a second
  // column of fixed width for the figure; without it, a single column keeps the button centred in
  // the card.
  const hasCompanion = 'record.idle.companion' in useSkinContext().slots;
  const state = starting ? 'starting' : 'idle';
  return (
    <div
      className={cn(
        'vl-card relative grid items-center gap-x-4 gap-y-5 p-5',
        hasCompanion
          ? 'grid-cols-[minmax(0,1fr)_112px] sm:grid-cols-[minmax(0,1fr)_140px] lg:grid-cols-[minmax(0,1fr)_152px]'
          : 'grid-cols-1',
      )}
    >
      {settings}
      <div className="grid justify-items-center gap-4 pt-6 text-center">
        <p className="font-medium">{label}</p>
        <IconButton
          aria-label={actionLabel}
          disabled={disabled}
          className="grid size-20 place-items-center rounded-full bg-accent text-accent-foreground shadow-md transition not-disabled:hover:scale-[1.04] not-disabled:hover:bg-accent-hover disabled:opacity-60"
          onClick={onRecord}
        >
          <SkinSlot
            name="record.button"
            state={state}
            fallback={<SkinSlot name="icon.mic" size={26} fallback={<MicIcon size={26} />} />}
          />
        </IconButton>
        {hint}
      </div>
      <SkinSlot name="record.idle.companion" state={state} />
      <div className="col-span-full grid justify-items-center">{toolbar}</div>
    </div>
  );
}
