import type { ReactElement } from 'react';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { LanguageChoices } from './LanguageChoices.tsx';

/** The languages to choose from, open at first, below the button that is given. */
export const LanguageMenuList = ({ children }: { children: ReactElement }) => (
  <DropdownMenu.Root modal={false} defaultOpen>
    <DropdownMenu.Trigger asChild>{children}</DropdownMenu.Trigger>
    <DropdownMenu.Content className="vl-u2-lang-menu" align="end">
      <LanguageChoices />
    </DropdownMenu.Content>
  </DropdownMenu.Root>
);
