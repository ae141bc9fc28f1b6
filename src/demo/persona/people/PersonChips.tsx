/*
 * Draws a wrapping, scrollable row of person buttons and reports clicks, while the choice itself
 * stays with the parent.
 */
import { useToneClass } from '#ui/environment/personTones.ts';
import type { DemoPerson } from './demoPeople.ts';

interface PersonChipsProps {
  /**
   * `chosen` is compared by identity, so it must be one of these objects; an equal copy would not
   * be highlighted.
   */
  people: readonly DemoPerson[];
  /** The highlighted person. Undefined if a click takes effect at once. */
  chosen?: DemoPerson;
  onChoose: (person: DemoPerson) => void;
}

/** Shows each person as a button. */
export function PersonChips({ people, chosen, onChoose }: PersonChipsProps) {
  // The hook runs once here and returns a function, since hooks must not be called inside the
  // `map` callback.
  const toneOf = useToneClass();
  return (
    <div className="flex max-h-40 flex-wrap gap-1.5 overflow-y-auto">
      {people.map((person) => (
        <button
          key={person.id}
          type="button"
          className="flex min-h-8 items-center gap-1.5 rounded-full border border-line bg-panel px-3 text-sm hover:border-line-strong aria-pressed:border-ink"
          aria-pressed={person === chosen}
          onClick={() => onChoose(person)}
        >
          <i className={`vl-avatar vl-avatar--tinted size-2! ${toneOf(person.name)}`} />
          {person.name}
        </button>
      ))}
    </div>
  );
}
