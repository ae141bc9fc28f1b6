/*
 * Tests the date and time field in a real browser, alone and paired with a second field. Two small
 * components hold the state that the field edits and print it in an output element. The tests type
 * or click as a user would, then read the result from that element by its role "status". The
 * reported value joins day and time, as in "2027-03-30T15:30".
 */
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { DateTimeField } from './DateTimeField.tsx';
import { useStartAndEnd } from './useStartAndEnd.ts';

/**
 * The start lies at 22:00 on 27 March, so an end typed as 01:30 is earlier than the start on that
 * day.
 */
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

// The first row keeps the chosen 30 March. The second has no day yet, so the field takes 27 March
// from `from`.
test.each([
  ['on the day that was chosen', '2027-03-30T17:00', '2027-03-30T01:30'],
  ['on the day of the start', '', '2027-03-27T01:30'],
])('after another time is typed, the end is %s', async (_, first, last) => {
  renderElement(<End first={first} />);
  const time = page.getByRole('textbox');
  await time.fill('');
  // With the time cleared, the first row still has its day, so a time is required. The empty field
  // requires nothing.
  expect(time.element()).toHaveProperty('required', first !== '');
  await time.fill('01:30');
  await expect.element(page.getByRole('status')).toHaveTextContent(last);
});

// Neither the click nor the double click may leave the old digits in place: 09:00 becomes 14:00,
// then 15:30.
test('replaces the time when the user types after a click', async () => {
  renderElement(<End first="2027-03-30T09:00" />);
  const time = page.getByRole('textbox');
  await time.click();
  await userEvent.keyboard('14:00');
  await time.dblClick();
  await userEvent.keyboard('15:30');
  await expect.element(page.getByRole('status')).toHaveTextContent('2027-03-30T15:30');
});

test('opens the calendar of an empty end in the month of the start', async () => {
  renderElement(<End first="" />);
  await page.getByRole('button', { name: 'Ends' }).click();
  await expect.element(page.getByRole('dialog')).toHaveTextContent('March 2027');
});

/**
 * Connects two fields through `useStartAndEnd`, so that typing a start can also change the end.
 */
function Meeting() {
  const [[start, end], setTimes] = useState<[string, string]>(['', '']);
  const { startField, changeEnd } = useStartAndEnd([start, end], (...times) => setTimes(times));
  const ofField = { usualTime: '09:00' };
  return (
    <>
      <DateTimeField {...ofField} name="start" label="Starts" value={start} {...startField} />
      <DateTimeField {...ofField} name="end" label="Ends" value={end} onChange={changeEnd} />
      <output>{`${start} ${end}`}</output>
    </>
  );
}

test('keeps the length of a meeting while the user types another start', async () => {
  // Only `Date` is replaced, so real timers still run. At noon on 27 March, 14:00 is still to come
  // and the field offers today.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 2, 27, 12) });
  onTestFinished(() => void vi.useRealTimers());
  renderElement(<Meeting />);
  const times = page.getByRole('status');
  await page.getByLabelText('Starts', { exact: true }).fill('14:00');
  await page.getByLabelText('Ends', { exact: true }).fill('15:00');
  // The focus makes the hook remember 14:00 and 15:00. That hour is added to each start typed
  // afterwards, which gives 15:30 for 14:30.
  await page.getByLabelText('Starts', { exact: true }).click();
  // While these digits are typed, the field contains 01:43, which is over today.
  await userEvent.keyboard('1430');
  await expect.element(times).toHaveTextContent('2027-03-27T14:30 2027-03-27T15:30');

  // This end is before the start, so there is no length to keep.
  await page.getByLabelText('Ends', { exact: true }).fill('14:15');
  await page.getByLabelText('Starts', { exact: true }).click();
  await userEvent.keyboard('1330');
  await expect.element(times).toHaveTextContent('2027-03-27T13:30 2027-03-27T14:15');
});
