import { useState } from 'react';
import { SearchField } from '#ui/form/SearchField.tsx';

interface AddressSearchFieldProps {
  label: string;
  /** The search text in the page's address. */
  value: string;
  onChange: (text: string) => void;
  className?: string;
}

/** Renders a search field whose text is kept in the page's address. */
export function AddressSearchField({ value, onChange, ...field }: AddressSearchFieldProps) {
  // The address changes a little later than the text, so the typed text is kept here until then.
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
