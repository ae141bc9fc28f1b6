import { type ComponentProps, useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { clockPattern, readClock } from './readClock.ts';

interface TimeInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  /** A time such as "09:30", or an empty text. */
  value: string;
  onChange: (time: string) => void;
}

/**
 * A text field for a time in 24-hour format, because `<input type="time">` would use the format of the browser's
 * language.
 */
export function TimeInput({ value, onChange, className, ...attributes }: TimeInputProps) {
  const [typed, setTyped] = useState('');
  // Show the typed text only while it matches `value`. The parent may have set another time since the user typed.
  const isLatest = typed !== '' && readClock(typed) === value;
  return (
    <input
      {...attributes}
      type="text"
      inputMode="numeric"
      autoComplete="off"
      pattern={clockPattern}
      placeholder="00:00"
      className={cn('vl-input w-20 shrink-0 tabular-nums', className)}
      value={isLatest ? typed : value}
      onChange={({ target }) => {
        const written = target.value;
        setTyped(written);
        const time = readClock(written);
        if (time !== value) onChange(time);
      }}
      // Select the whole text, so that typing replaces the old time.
      onClick={({ currentTarget }) => currentTarget.select()}
      onBlur={() => value && setTyped('')}
    />
  );
}
