/*
 * Draws the dialog around the search field and connects the field to the result list. The words
 * typed go to `useCommandPalette`, whose results come back for `PaletteList`, while this component
 * holds only the id of the selected item. Focus stays in the field: the arrow keys move the
 * selection, and assistive technology learns of it through `aria-activedescendant`. The shell
 * layout store decides whether the palette is open, so Escape, a press outside and running an item
 * all close it through that store.
 */
import * as Dialog from 'radix-ui/dialog';
import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { SearchIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import type { PaletteItem } from './paletteItem.ts';
import { PaletteList } from './PaletteList.tsx';
import { useCommandPalette } from './useCommandPalette.ts';

/** The open palette. Its query and selection are lost when it closes. */
export function PaletteDialog({ returnFocus }: { returnFocus: () => void }) {
  const { t } = useTranslation();
  const { query, setQuery, results, momentSearch } = useCommandPalette();
  const [chosenId, setChosenId] = useState<string>();
  // The selection is kept as an id, not as a position, so that it stays on the same item when
  // later results change the list. If the id is unset or no longer in the results, `findIndex`
  // gives -1 and the first result becomes active. With no results, `active` is undefined.
  const chosen = results.findIndex(({ id }) => id === chosenId);
  const activeIndex = Math.max(0, chosen);
  const active = results[activeIndex];
  const listId = useId();
  const optionId = ({ id }: PaletteItem) => `${listId}-${id}`;
  const field = useRef<HTMLInputElement>(null);
  const hasRun = useRef(false);
  const close = () => useShellLayoutStore.getState().setPaletteOpen(false);

  const activeOption = active && optionId(active);
  // Runs after rendering, when the active option is in the page. The query is a dependency too,
  // because the same option can stay active while the list around it changes.
  useEffect(() => {
    if (activeOption) document.getElementById(activeOption)!.scrollIntoView({ block: 'nearest' });
  }, [activeOption, query]);

  function search(words: string) {
    setQuery(words);
    // New words select the best result again, even if the user had moved further down.
    setChosenId(undefined);
  }

  function run(item: PaletteItem) {
    // Must be set before closing, because `onCloseAutoFocus` reads it to leave the focus alone
    // after an item has run.
    hasRun.current = true;
    close();
    item.run();
  }

  function moveByKey(event: KeyboardEvent) {
    // While an input method composes text, the arrow keys and Enter belong to it.
    if (isComposing(event.nativeEvent)) return;
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // The selection stops at both ends. On the first of three results, ArrowUp looks up index -1,
    // finds nothing and keeps the active item; ArrowDown on index 2 does the same.
    if (step) setChosenId((results[activeIndex + step] ?? active)?.id);
    else if (event.key === 'Enter') {
      if (active) run(active);
    } else return;
    event.preventDefault();
  }

  return (
    <Dialog.Root open onOpenChange={close}>
      <Dialog.Portal>
        <Dialog.Overlay className="vl-dialog-overlay fixed inset-0 z-100" />
        <Dialog.Content
          aria-describedby={undefined}
          className="vl-dialog-content fixed inset-x-3 top-3 z-101 mx-auto flex max-h-[calc(100dvh-24px)] max-w-xl flex-col overflow-hidden rounded-lg border border-line bg-panel text-sm text-ink shadow-xl outline-none sm:top-[14dvh] sm:max-h-[min(40rem,80dvh)]"
          onOpenAutoFocus={(event) => {
            event.preventDefault();
            field.current!.focus();
          }}
          onCloseAutoFocus={(event) => {
            event.preventDefault();
            if (!hasRun.current) returnFocus();
          }}
        >
          <Dialog.Title className="sr-only">{t('ui2.shell.palette.label')}</Dialog.Title>
          <div className="flex items-center gap-3 border-b border-line px-4">
            <SearchIcon size={17} className="shrink-0 text-faint" />
            <input
              ref={field}
              role="combobox"
              aria-expanded
              aria-controls={listId}
              aria-activedescendant={activeOption}
              aria-label={t('ui2.shell.palette.label')}
              placeholder={t('ui2.shell.palette.placeholder')}
              className="h-12 min-w-0 flex-1 bg-transparent text-base outline-none max-sm:placeholder:text-xs"
              value={query}
              onChange={(event) => search(event.target.value)}
              onKeyDown={moveByKey}
            />
          </div>
          <PaletteList
            id={listId}
            results={results}
            recent={!query.trim()}
            search={momentSearch}
            active={active}
            optionId={optionId}
            onPoint={(item) => setChosenId(item.id)}
            onRun={run}
          />
          <p className="border-t border-line px-4 py-2 text-xs text-faint pointer-coarse:hidden">
            {t('ui2.shell.palette.hint')}
          </p>
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
