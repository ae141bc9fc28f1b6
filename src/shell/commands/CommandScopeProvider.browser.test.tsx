/*
 * Renders the real provider with a theme and checks which commands its scope allows. The theme
 * preference is set before rendering, so that the provider starts with it.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { updateThemePreferences } from '#features/skins/themes/preferences.ts';
import { ThemePreferencesProvider } from '#features/skins/themes/ThemePreferencesProvider.tsx';
import type { ThemeId } from '#features/skins/themes/themes.ts';
import { commands } from './commands.ts';
import { useCommandScope } from './commandScope.ts';
import { CommandScopeProvider } from './CommandScopeProvider.tsx';

function Offers() {
  const scope = useCommandScope();
  // Lists the ids of the available commands. An `output` element has the role "status", by which
  // the test finds it.
  return <output>{commands.flatMap(({ id, when }) => (when?.(scope) === false ? [] : id))}</output>;
}

test.each<[ThemeId, boolean]>([
  ['green', true],
  ['holland', false],
])('offers to change the appearance of the theme “%s”: %s', async (theme, can) => {
  updateThemePreferences({ theme });
  renderElement(
    <MemoryRouter>
      <ThemePreferencesProvider>
        <CommandScopeProvider>
          <Offers />
        </CommandScopeProvider>
      </ThemePreferencesProvider>
    </MemoryRouter>,
  );
  const offers = page.getByRole('status');
  // Waits for a command that both themes offer. Only then is the text read once, so that a missing
  // "appearance" can't just mean that nothing has rendered yet.
  await expect.element(offers).toHaveTextContent('settings');
  expect(offers.element().textContent.includes('appearance')).toBe(can);
});
