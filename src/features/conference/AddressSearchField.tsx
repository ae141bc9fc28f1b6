import { useState } from 'react';
import { SearchField } from '#ui/form/SearchField.tsx';

interface AddressSearchFieldProps {
  label: string;
  /** What the address says. */
  value: string;
  onChange: (text: string) => void;
  className?: string;
}

/** Looks for words that are kept in the address. That follows a moment later, and must not take back what is being typed. */
export function AddressSearchField({ value, onChange, ...field }: AddressSearchFieldProps) {
  const [typed, setTyped] = useState<string>();
  if (typed === value) setTyped(undefined);
  return (
    <SearchField
      {...field}
      value={typed ?? value}
      onChange={({ target }) => {
        setTyped(target.value);
        onChange(target.value);
      }}
    />
  );
}
