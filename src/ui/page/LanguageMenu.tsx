/*
 * Shows a plain button until the menu's code has arrived, then wraps the same button in the loaded
 * menu. Pointing at the button starts the download early, and a click loads the code and stores
 * the component in state. A failed click shows an error toast, while a failed early download stays
 * silent.
 */
import { useState } from 'react';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { LanguageMenuList } from './LanguageMenuList.tsx';

const loadList = () => import('./LanguageMenuList.tsx');

/**
 * A button that shows the current language and opens a menu with all languages. The code of the menu is loaded on
 * demand, because few visitors open the menu.
 */
export function LanguageMenu({ className }: { className?: string }) {
  const { t, language } = useTranslation();
  const reportFailure = useErrorToast();
  const [List, setList] = useState<typeof LanguageMenuList>();

  async function open() {
    try {
      const { LanguageMenuList: loaded } = await loadWithChunkReload('language-menu', loadList);
      // React calls a function passed to a state setter, so the component is wrapped in another
      // function to be stored rather than run.
      setList(() => loaded);
    } catch (failure) {
      reportFailure(failure, { fallback: t('common.loadFailed') });
    }
  }

  const { label } = SUPPORTED_LANGUAGES[language];
  const button = (
    <button
      type="button"
      className={cn('vl-u2-lang vl-reach', className)}
      aria-label={t('common.labelled', { label: t('userMenu.language'), value: label })}
      aria-haspopup="menu"
      onPointerEnter={List ? undefined : () => void loadList().catch(() => {})}
      onClick={List ? undefined : () => void open()}
    >
      {label}
      <ChevronDownIcon size={14} />
    </button>
  );
  // Once the list is there, the button has no handlers of its own, and the menu's trigger takes
  // over.
  return List ? <List>{button}</List> : button;
}
