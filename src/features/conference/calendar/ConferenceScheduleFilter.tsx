/*
 * Renders checkboxes for a set of hidden values that the parent owns. A box is checked if its
 * value is not in the set, so an empty set means that nothing is hidden.
 */
import { Checkbox } from '#ui/form/Checkbox.tsx';

interface ConferenceScheduleFilterProps<Item extends string> {
  legend: string;
  items: readonly { value: Item; label: string; color?: string }[];
  hidden: ReadonlySet<Item>;
  onChange: (hidden: ReadonlySet<Item>) => void;
}

/** Lets the user hide some sessions of the calendar, such as those in one room. */
export function ConferenceScheduleFilter<Item extends string>({
  legend,
  items,
  hidden,
  onChange,
}: ConferenceScheduleFilterProps<Item>) {
  function toggle(value: Item, isShown: boolean) {
    // Works on a copy, because the set belongs to the parent, and React would take the same set
    // object for unchanged state.
    const changed = new Set(hidden);
    if (isShown) changed.delete(value);
    else changed.add(value);
    onChange(changed);
  }
  return (
    <fieldset className="vl-schedule-filter">
      <legend>{legend}</legend>
      {items.map(({ value, label, color }) => (
        <Checkbox
          key={value}
          checked={!hidden.has(value)}
          style={{ accentColor: color }}
          onChange={(isShown) => toggle(value, isShown)}
        >
          {label}
        </Checkbox>
      ))}
    </fieldset>
  );
}
