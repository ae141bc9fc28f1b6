import { type ComponentProps, useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { readClock } from './readClock.ts';

interface TimeInputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  /** Like "09:30", or nothing. */
  value: string;
  onChange: (time: string) => void;
}

/** Takes a time with 24 hours, as times are shown everywhere: the browser's own field follows the browser's language. */
export function TimeInput({ value, onChange, className, ...attributes }: TimeInputProps) {
  const [typed, setTyped] = useState<string>();
  return (
    <input
      {...attributes}
      type="text"
      inputMode="numeric"
      autoComplete="off"
      maxLength={5}
      placeholder="00:00"
      className={cn('vl-input w-20 shrink-0 tabular-nums', className)}
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value);
        const time = readClock(target.value);
        if (time !== value) onChange(time);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
