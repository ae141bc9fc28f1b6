import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { DateTimeField } from './DateTimeField.tsx';

function End({ first }: { first: string }) {
  const [value, setValue] = useState(first);
  return (
    <>
      <DateTimeField
        name="end"
        label="Ends"
        value={value}
        usualTime="09:00"
        from="2027-03-27T22:00"
        onChange={setValue}
      />
      <output>{value}</output>
    </>
  );
}

test.each([
  ['in the same night', '2027-03-27T23:30', '2027-03-28T01:30'],
  ['some days later', '2027-03-30T17:00', '2027-03-30T01:30'],
  ['nowhere yet', '', '2027-03-28T01:30'],
])(
  'who types another time for an end %s means the day that follows from it',
  async (_, first, last) => {
    renderElement(<End first={first} />);
    const time = page.getByRole('textbox');
    await time.fill('');
    expect(time.element()).toHaveProperty('required', first !== '');
    await time.fill('01:30');
    await expect.element(page.getByRole('status')).toHaveTextContent(last);
  },
);
