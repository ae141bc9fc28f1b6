import type { ReactElement } from 'react';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { LanguageChoices } from './LanguageChoices.tsx';

/**
 * The menu with all languages, below the given button. The menu is open from the start, because the user has pressed
 * the button before this code was loaded.
 */
export const LanguageMenuList = ({ children }: { children: ReactElement }) => (
  <DropdownMenu.Root modal={false} defaultOpen>
    <DropdownMenu.Trigger>{children}</DropdownMenu.Trigger>
    <DropdownMenu.Content className="vl-u2-lang-menu" align="end">
      <LanguageChoices />
    </DropdownMenu.Content>
  </DropdownMenu.Root>
);
