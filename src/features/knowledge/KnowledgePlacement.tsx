import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { type PlacementActions, PlacementForm } from './PlacementForm.tsx';

interface KnowledgePlacementProps extends PlacementActions {
  moment?: Moment;
  /** Whether the window is open. By default, the window is open as long as there is a moment. */
  open?: boolean;
}

/** Lets the user choose a folder of the knowledge base for a moment. */
export function KnowledgePlacement({ moment, open = true, ...actions }: KnowledgePlacementProps) {
  const { t } = useTranslation();
  const [busy, run] = useOneAtATime();
  const isOpen = open && moment !== undefined;
  return (
    <EditorSheet
      open={isOpen}
      saving={busy}
      onClose={actions.onClose}
      title={t(actions.allowRename ? 'knowledge.organize' : 'knowledge.archiveTitle')}
      width="min(30rem, 100%)"
    >
      {isOpen && (
        <PlacementForm key={moment.id} moment={moment} busy={busy} run={run} {...actions} />
      )}
    </EditorSheet>
  );
}
