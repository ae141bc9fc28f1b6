/*
 * Builds the memory tab from two sections: the switch that enables the memory, and the list of
 * entries with its add form. Both work on the same stored memory and the same `changes` object,
 * which sends their requests in turn. Data flows down from the store as props, and changes flow
 * back through `changes`, which updates the store. The list section also decides which entry is
 * open for editing.
 */
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Switch } from '#ui/base/Switch.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { BrainIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { Memory } from '../records.ts';
import { useStoredPart } from '../useStoredPart.ts';
import { MemoryAddForm } from './MemoryAddForm.tsx';
import { MemoryEntryRow } from './MemoryEntryRow.tsx';
import { type MemoryChanges, useAssistantMemory } from './useAssistantMemory.ts';

/** Shows what the assistant remembers about the user. The user can add, change and delete entries. */
export function MemoryTab() {
  const { t } = useTranslation();
  const switchId = useId();
  // Drives both sections. The first one shows the loading and failure states, and the second one
  // appears only when there is a value.
  const loaded = useStoredPart('memory');
  const changes = useAssistantMemory();
  // The switch is locked while it is being saved. `toggle` inverts the state that it finds when
  // its turn comes, so a second click would undo the first one.
  const [toggling, run] = useOneAtATime();
  return (
    <>
      <PageSection title={t('assistant.settings.tabs.memory')}>
        <p className="text-sm text-muted">{t('assistant.settings.memory.intro')}</p>
        <LoadedView
          loaded={loaded}
          variant="inline"
          message={t('assistant.settings.memory.loadFailed')}
          placeholder={<Skeleton className="h-16" />}
        >
          {({ enabled }) => (
            <div className="vl-card flex items-center gap-3 px-4 py-3 text-sm">
              <BrainIcon size={18} className="shrink-0 text-muted" />
              <div className="min-w-0 flex-1">
                <label htmlFor={switchId} className="font-medium">
                  {t('assistant.settings.memory.enabled')}
                </label>
                <p className="text-xs text-muted">{t('assistant.settings.memory.enabledHint')}</p>
              </div>
              <Switch
                id={switchId}
                checked={enabled}
                disabled={toggling}
                onChange={() => void run(changes.toggle)}
              />
            </div>
          )}
        </LoadedView>
      </PageSection>
      {loaded.value && <MemoryEntries memory={loaded.value} changes={changes} />}
    </>
  );
}

/**
 * A component of its own, so that the edited id and the dialog exist only while there is a memory
 * to show.
 */
function MemoryEntries({ memory, changes }: { memory: Memory; changes: MemoryChanges }) {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  // A single id rather than a flag for each row, so opening one entry closes the one that was open
  // before. If the entry disappears from the list, no row matches the id and no form is shown.
  const [editedId, editEntry] = useState<string>();
  // Covers only the deletion of the whole list. The rows have their own guards.
  const [clearing, run] = useOneAtATime();
  const { entries, version } = memory;
  const title = t('assistant.settings.memory.entries');

  // Works with the list as it was when the user clicked. If it had three entries, the dialog
  // mentions three and exactly those ids are deleted, even if a fourth arrives while the dialog is
  // open.
  async function removeAll(): Promise<void> {
    const isConfirmed = await confirm({
      title: t('assistant.settings.memory.clearTitle'),
      description: t('assistant.settings.memory.clearDescription', { count: entries.length }),
      confirmLabel: t('assistant.settings.memory.clearConfirm'),
      danger: true,
    });
    // The guard starts only after the confirmation, so the button isn't disabled while the dialog
    // waits for an answer.
    if (isConfirmed) await run(() => changes.removeAll(entries.map(({ entry_id }) => entry_id)));
  }

  // For an empty list, `meta` and `action` become false, so that neither a zero nor a button to
  // clear the list appears in the heading.
  return (
    <PageSection
      title={title}
      meta={entries.length > 0 && entries.length}
      action={
        entries.length > 0 && (
          <Button
            variant="ghost"
            size="sm"
            className="text-danger"
            disabled={clearing}
            onClick={() => void removeAll()}
          >
            {t('assistant.settings.memory.clearAll')}
          </Button>
        )
      }
    >
      <MemoryAddForm memory={memory} changes={changes} />
      {entries.length === 0 ? (
        <EmptyState
          compact
          icon={BrainIcon}
          title={t('assistant.settings.memory.empty')}
          hint={t('assistant.settings.memory.emptyHint')}
        />
      ) : (
        <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
          {entries.map((entry) => (
            <MemoryEntryRow
              key={entry.entry_id}
              entry={entry}
              version={version}
              changes={changes}
              editing={entry.entry_id === editedId}
              onEdit={() => editEntry(entry.entry_id)}
              // The user may have opened another entry while this one was being saved.
              onClose={() => editEntry((id) => (id === entry.entry_id ? undefined : id))}
            />
          ))}
        </ul>
      )}
      {dialog}
    </PageSection>
  );
}
