/*
 * Shows the recording sources as a listbox in a sheet. The arrow keys, Home and End only move the
 * focus; a source is chosen by a click, or by Enter or Space, which the browser turns into a click
 * on the button. The choice goes to `onSelect`, and then `onClose` asks the caller to close the
 * sheet. The caller holds both the selected source and the open state.
 */
import type { KeyboardEvent } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { recordingSourceOptions } from './recordingSources.ts';

export interface RecordingSourcePickerProps {
  open: boolean;
  onClose: () => void;
  source: RecordingSource;
  onSelect: (source: RecordingSource) => void;
  /** Whether to show that some Android apps don't allow their sound to be recorded. */
  android?: boolean;
}

/**
 * Moves the focus among the options, in the order in which they stand on the page. With three
 * options, ArrowDown at index 2 leads to 0, and ArrowUp at index 0 leads to 2.
 */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="option"]')];
  // This is -1 if the list itself has the focus. ArrowDown then leads to the first option and
  // ArrowUp to the last.
  const current = options.indexOf(event.target as HTMLElement);
  const last = options.length - 1;
  const next = {
    ArrowDown: current === last ? 0 : current + 1,
    ArrowUp: current <= 0 ? last : current - 1,
    Home: 0,
    End: last,
  }[event.key];
  // Other keys keep their usual effect, which Enter, Space and Tab depend on. The handled keys
  // must not scroll the sheet as well.
  if (next === undefined) return;
  event.preventDefault();
  options[next]!.focus();
}

export function RecordingSourcePicker({
  open,
  onClose,
  source,
  onSelect,
  android = buildConfig.target === 'shell',
}: RecordingSourcePickerProps) {
  const { t } = useTranslation();
  const label = t('record.source.label');
  return (
    <FloatingSheet open={open} onClose={onClose} title={label} className="vl-sheet--fit">
      <div
        role="listbox"
        aria-label={label}
        tabIndex={-1}
        className="-mx-2 grid gap-1 outline-none"
        onKeyDown={moveFocus}
      >
        {recordingSourceOptions.map(({ value, labelKey, icon: Icon }) => (
          <button
            key={value}
            type="button"
            role="option"
            aria-selected={value === source}
            data-autofocus={value === source || undefined}
            className="flex min-h-11 items-center gap-3 rounded-md px-3 py-2 text-left transition-colors hover:bg-surface aria-selected:bg-accent-soft aria-selected:text-accent"
            onClick={() => {
              onSelect(value);
              onClose();
            }}
          >
            <Icon size={18} aria-hidden />
            <span className="min-w-0 flex-1 font-medium">{t(labelKey)}</span>
            {value === source && <CheckIcon size={16} aria-hidden />}
          </button>
        ))}
      </div>
      {android && <p className="mt-3 text-xs text-muted">{t('record.source.androidHint')}</p>}
    </FloatingSheet>
  );
}
