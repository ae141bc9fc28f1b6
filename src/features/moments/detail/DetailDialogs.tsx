/*
 * Connects the dialogs of a moment to the single `dialog` value of the workspace. Its `kind`
 * decides which sheet is open, and closing sets the value back to undefined. Saving a folder goes
 * through the moment store and then closes the dialog.
 */
import { useNavigate } from 'react-router';
import { KnowledgePlacement } from '#features/knowledge/KnowledgePlacement.tsx';
import { QuotePosterSheet } from '#features/sharing/QuotePosterSheet.tsx';
import { ShareSheet } from '#features/sharing/sheet/ShareSheet.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../momentStore.ts';
import { SummaryImageSaveTile } from './attachments/SummaryImageSaveTile.tsx';
import { AddToProjectSheet } from './header/AddToProjectSheet.tsx';
import { DetailSpeakerReview } from './speakers/DetailSpeakerReview.tsx';
import type { MomentWorkspace } from './useMomentWorkspace.ts';

interface DetailDialogsProps {
  workspace: MomentWorkspace;
}

function KnowledgeDialog({ workspace }: DetailDialogsProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  // The dialog stays mounted and gets `open` as a prop, so `moment` is passed on even while the
  // dialog is closed.
  const { moment, momentId, dialog } = workspace;
  const close = () => workspace.openDialog(undefined);
  return (
    <KnowledgePlacement
      open={dialog?.kind === 'folder'}
      moment={moment}
      onClose={close}
      onManage={() => void navigate(appRoutes.knowledge)}
      onSave={async (_title, knowledge) => {
        // The toast and the closing wait for the update. If it rejects, neither happens, and the
        // error passes to the caller of `onSave`. Only the folder data is sent, and the title from
        // the dialog is ignored.
        await useMomentStore.getState().updateMoment(momentId, { knowledge });
        show(t('knowledge.archived'), 'success');
        close();
      }}
    />
  );
}

/** Renders all dialogs of the moment page. At most one of them is open. */
export function DetailDialogs({ workspace }: DetailDialogsProps) {
  const { t } = useTranslation();
  const { moment, detail, momentId, tab, dialog } = workspace;
  // Shared by the share, quote and project sheets, which is enough because one value holds the
  // open dialog.
  const close = () => workspace.openDialog(undefined);
  // The quote exists only on a dialog of kind `quote`, so the poster sheet gets an empty text
  // otherwise. The image tile needs `canCapture`, and has its own label only on the transcript
  // tab. The project sheet is mounted only if the workspace offers projects.
  return (
    <>
      {workspace.writing.confirmRegenerateDialog}
      <KnowledgeDialog workspace={workspace} />
      <DetailSpeakerReview workspace={workspace} />
      <ShareSheet
        open={dialog?.kind === 'share'}
        onClose={close}
        momentId={momentId}
        title={moment?.title ?? ''}
        hasRecording={detail?.recording !== undefined}
        imageShare={
          workspace.offers.canCapture && (
            <SummaryImageSaveTile
              onSave={workspace.exports.exportLongImage}
              label={tab === 'transcript' ? t('detail.transcriptImageSave') : undefined}
            />
          )
        }
      />
      <QuotePosterSheet
        open={dialog?.kind === 'quote'}
        onClose={close}
        momentId={momentId}
        title={workspace.title.displayTitle}
        quote={dialog?.kind === 'quote' ? dialog.quote : ''}
      />
      {workspace.assistant.projects && (
        <AddToProjectSheet momentId={momentId} open={dialog?.kind === 'projects'} onClose={close} />
      )}
    </>
  );
}
