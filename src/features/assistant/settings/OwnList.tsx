/*
 * Renders a titled section with a button for creating an item and a list that can be loading,
 * failed, empty or filled. The caller supplies the rows and dialogs, while `kind` selects the
 * texts, so routines and skills share one layout.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { type IconComponent, PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { Loaded } from '#ui/status/useLoaded.ts';

interface OwnListProps<Item> {
  /**
   * Becomes part of the text keys, as in `assistant.settings.skills.empty`, so another kind needs
   * the same set of texts.
   */
  kind: 'routines' | 'skills';
  title: string;
  icon: IconComponent;
  loaded: Omit<Loaded<Item[]>, 'replace'>;
  onCreate: () => void;
  /**
   * Handed directly to `items.map` inside a `ul`, so it should return a list item with a `key`. At
   * run time it also receives the index and the array.
   */
  renderRow: (item: Item) => ReactNode;
  /** The dialogs in which items are edited and deletions are confirmed. */
  children: ReactNode;
}

/** Lists the user's routines or skills, with a button that creates a new one. */
export function OwnList<Item>({
  kind,
  title,
  icon,
  loaded,
  onCreate,
  renderRow,
  children,
}: OwnListProps<Item>) {
  const { t } = useTranslation();
  // The button and `children` stand outside `LoadedView`, so creating an item and keeping a dialog
  // open don't depend on the state of the list.
  return (
    <PageSection
      title={title}
      action={
        <Button variant="secondary" size="sm" onClick={onCreate}>
          <PlusIcon size={15} />
          {t(`assistant.settings.${kind}.create`)}
        </Button>
      }
    >
      <p className="text-sm text-muted">{t(`assistant.settings.${kind}.intro`)}</p>
      <LoadedView
        loaded={loaded}
        variant="inline"
        message={t(`assistant.settings.${kind}.loadFailed`)}
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {(items) =>
          items.length === 0 ? (
            <EmptyState
              compact
              icon={icon}
              title={t(`assistant.settings.${kind}.empty`)}
              hint={t(`assistant.settings.${kind}.emptyHint`)}
            />
          ) : (
            <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
              {items.map(renderRow)}
            </ul>
          )
        }
      </LoadedView>
      {children}
    </PageSection>
  );
}
