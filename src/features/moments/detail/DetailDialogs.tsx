import { useNavigate } from 'react-router';
import { KnowledgePlacement } from '#features/projects/knowledge/KnowledgePlacement.tsx';
import { QuotePosterSheet } from '#features/sharing/QuotePosterSheet.tsx';
import { ShareSheet } from '#features/sharing/sheet/ShareSheet.tsx';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AddToProjectSheet } from './header/AddToProjectSheet.tsx';
import { SummaryImageSaveTile } from './attachments/SummaryImageSaveTile.tsx';
import { DetailSpeakerReview } from './speakers/DetailSpeakerReview.tsx';
import type { MeetingDetailWorkspace } from './useMeetingDetailWorkspace.ts';

interface DetailDialogsProps {
  workspace: MeetingDetailWorkspace;
}

function KnowledgeDialog({ workspace }: DetailDialogsProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const { moment, meetingId, knowledgeMomentId, updateMoment } = workspace;
  const close = () => workspace.setKnowledgeMomentId(undefined);
  return (
    <KnowledgePlacement
      open={knowledgeMomentId === meetingId}
      moment={moment}
      onClose={close}
      onManage={() => void navigate(appRoutes.knowledge)}
      onSave={async (_title, knowledge) => {
        await updateMoment(meetingId, { knowledge });
        show(t('knowledge.archived'), 'success');
        close();
      }}
    />
  );
}

/** The windows that open over a moment. */
export function DetailDialogs({ workspace }: DetailDialogsProps) {
  const { t } = useTranslation();
  const { moment, detail, meetingId, tab, posterQuote } = workspace;
  return (
    <>
      {workspace.confirmRegenerateDialog}
      <KnowledgeDialog workspace={workspace} />
      <DetailSpeakerReview workspace={workspace} />
      <ShareSheet
        open={workspace.shareOpen}
        onClose={() => workspace.setShareOpen(false)}
        momentId={meetingId}
        title={moment?.title ?? ''}
        hasRecording={detail?.recording !== undefined}
        imageShare={
          workspace.canCaptureContent && (
            <SummaryImageSaveTile
              onSave={workspace.exportLongImage}
              label={tab === 'transcript' ? t('detail.transcriptImageSave') : undefined}
            />
          )
        }
      />
      <QuotePosterSheet
        open={posterQuote !== ''}
        onClose={() => workspace.setPosterQuote('')}
        momentId={meetingId}
        title={workspace.displayTitle}
        quote={posterQuote}
      />
      {workspace.assistant.projects && (
        <AddToProjectSheet
          momentId={meetingId}
          open={workspace.projectsOpen}
          onClose={() => workspace.setProjectsOpen(false)}
        />
      )}
    </>
  );
}
