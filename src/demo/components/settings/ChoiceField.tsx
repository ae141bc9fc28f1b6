interface ChoiceFieldProps {
  label: string;
  /** Labels by value. The first choice is selected initially. */
  choices: Record<string, string>;
}

/** Shows a select field that has no effect. */
export const ChoiceField = ({ label, choices }: ChoiceFieldProps) => (
  <select aria-label={label} className="vl-input w-auto">
    {Object.entries(choices).map(([value, text]) => (
      <option key={value} value={value}>
        {text}
      </option>
    ))}
  </select>
);
