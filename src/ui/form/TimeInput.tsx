import { type ComponentProps, useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { clockPattern, readClock } from './readClock.ts';

interface TimeInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  /** Like "09:30", or nothing. */
  value: string;
  onChange: (time: string) => void;
}

/**
 * Takes a time with 24 hours, as times are shown everywhere: the browser's own field follows the browser's language. What is
 * no time stays there, and its form refuses it.
 */
export function TimeInput({ value, onChange, className, ...attributes }: TimeInputProps) {
  const [typed, setTyped] = useState('');
  // Another time may have been chosen since.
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
      // Whoever goes on typing means another time, not more of this one.
      onClick={({ currentTarget }) => currentTarget.select()}
      onBlur={() => value && setTyped('')}
    />
  );
}
