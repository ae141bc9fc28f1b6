interface ChoiceFieldProps {
  label: string;
  /** The first one is chosen at first. */
  choices: Record<string, string>;
}

/** A choice that changes nothing but itself. */
export const ChoiceField = ({ label, choices }: ChoiceFieldProps) => (
  <select aria-label={label} className="vl-input w-auto">
    {Object.entries(choices).map(([value, text]) => (
      <option key={value} value={value}>
        {text}
      </option>
    ))}
  </select>
);
