/*
 * Browser tests for the theme menu and the theme section, which share one provider and therefore
 * one set of preferences. Each test acts through roles and English labels, then reads the
 * preferences back from storage, so a click has to pass through the store and be written before a
 * check succeeds.
 */
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { draw } from '#base/testing/draw.ts';
import { page } from 'vitest/browser';
import { firstTexts, setLanguage } from '#texts/languages.ts';
import '#ui/styles/styles.css';
import { readUi2Preferences, updateUi2Preferences } from './preferences.ts';
import { Ui2PreferencesProvider } from './Ui2PreferencesProvider.tsx';
import { Ui2ThemeMenu } from './Ui2ThemeMenu.tsx';
import { Ui2ThemeSection } from './Ui2ThemeSection.tsx';

const controls = (
  <MemoryRouter>
    <Ui2ThemeMenu />
    <Ui2ThemeSection />
  </MemoryRouter>
);

beforeEach(async () => {
  await firstTexts;
  await setLanguage('en');
  // Writes to the store and the storage alike, which gives every test the same start.
  updateUi2Preferences({ theme: 'green', appearance: 'light' });
});

const button = (name: string) => page.getByRole('button', { name, exact: true });

test('the section chooses colours and display mode, and fixes the mode of a light-only theme', async () => {
  draw(<Ui2PreferencesProvider>{controls}</Ui2PreferencesProvider>);
  await button('Dark').click();
  await page.getByRole('button', { name: /^De Stijl/ }).click();
  // `dark` remains stored, while `ui2ThemeAppearance` turns it into `light` for this theme when
  // the look is drawn.
  expect(readUi2Preferences()).toEqual({ theme: 'holland', appearance: 'dark' });
  await expect.element(button('Light')).toBeDisabled();
  await expect.element(button('Light')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(page.getByText('“De Stijl” comes in light only.')).toBeVisible();
});

test('the menu shows and changes the same choice', async () => {
  draw(<Ui2PreferencesProvider>{controls}</Ui2PreferencesProvider>);
  await button('Change appearance').click();
  await expect
    .element(page.getByRole('menuitemradio', { name: 'Green' }))
    .toHaveAttribute('aria-checked', 'true');
  await page.getByRole('menuitemradio', { name: 'System' }).click();
  // The menu item changes the appearance alone; `green` is still the value from the setup.
  expect(readUi2Preferences()).toEqual({ theme: 'green', appearance: 'system' });
});

// Outside the provider the context is undefined, and both controls must cope with that.
test('without preferences there is nothing to choose', () => {
  expect(draw(controls).textContent).toBe('');
});
