/*
 * Browser tests that render the menu and the settings section under one provider, click them by
 * their visible names and then read the preferences back. The store outlasts a single test, so a
 * fixed language and starting choice are set before each one.
 */
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { setLanguage } from '#i18n/languages.ts';
import '#ui/styles/styles.css';
import { readThemePreferences, updateThemePreferences } from './preferences.ts';
import { ThemePreferencesProvider } from './ThemePreferencesProvider.tsx';
import { ThemeMenu } from './ThemeMenu.tsx';
import { ThemeSection } from './ThemeSection.tsx';

const controls = (
  <MemoryRouter>
    <ThemeMenu />
    <ThemeSection />
  </MemoryRouter>
);

beforeEach(async () => {
  await setLanguage('en');
  // Sets both fields, so a theme or mode chosen in one test can't carry over into the next.
  updateThemePreferences({ theme: 'green', appearance: 'light' });
});

const button = (name: string) => page.getByRole('button', { name, exact: true });

test('changes colours and display mode, and locks the display mode of a light-only theme', async () => {
  renderElement(<ThemePreferencesProvider>{controls}</ThemePreferencesProvider>);
  await button('Dark').click();
  await page.getByRole('button', { name: /^De Stijl/ }).click();
  // The stored mode stays `dark` although this theme comes in light only. The lock affects only
  // what is shown, so the user's own choice is still there for the next theme.
  expect(readThemePreferences()).toEqual({ theme: 'holland', appearance: 'dark' });
  await expect.element(button('Light')).toBeDisabled();
  await expect.element(button('Light')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(page.getByText('“De Stijl” comes in light only.')).toBeVisible();
});

test("the menu shows and changes the user's preferences", async () => {
  renderElement(<ThemePreferencesProvider>{controls}</ThemePreferencesProvider>);
  await button('Change appearance').click();
  await expect
    .element(page.getByRole('menuitemradio', { name: 'Green' }))
    .toHaveAttribute('aria-checked', 'true');
  await page.getByRole('menuitemradio', { name: 'System' }).click();
  expect(readThemePreferences()).toEqual({ theme: 'green', appearance: 'system' });
});

// Rendered without the provider on purpose.
test('shows no controls if there are no preferences', () => {
  expect(renderElement(controls).textContent).toBe('');
});
