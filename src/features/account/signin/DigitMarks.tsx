/** Fills up while digits are typed. */
export function DigitMarks({ typed, of }: { typed: number; of: number }) {
  // An unfilled mark gets undefined, not false, because the style applies as soon as the attribute
  // exists, whatever its value.
  return (
    <span className="flex gap-1 px-1" aria-hidden>
      {Array.from({ length: of }, (_, index) => (
        <span
          key={index}
          className="h-0.5 flex-1 rounded-sm bg-line transition-colors data-filled:bg-accent"
          data-filled={index < typed || undefined}
        />
      ))}
    </span>
  );
}
