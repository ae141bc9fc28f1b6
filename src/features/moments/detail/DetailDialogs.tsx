import '#base/unbuilt.ts';
import { ShareSheet } from '#features/sharing/ShareSheet.tsx';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { DetailSpeakerReview } from './DetailSpeakerReview.tsx';
import type { MeetingDetailWorkspace } from './useMeetingDetailWorkspace.ts';

/** The windows that open over a moment. */
export function DetailDialogs({ workspace }: { workspace: MeetingDetailWorkspace }) {
  const { t } = useTranslation();
  const { moment, detail, meetingId, knowledgeMomentId } = workspace;
  const isFiled = moment?.knowledge !== undefined;
  const coming = [
    {
      title: t(isFiled ? 'knowledge.moveToFolder' : 'knowledge.archive'),
      open: knowledgeMomentId === meetingId,
      close: () => workspace.setKnowledgeMomentId(undefined),
    },
    {
      title: t('ui2.shell.meeting.addToProject'),
      open: workspace.projectsOpen,
      close: () => workspace.setProjectsOpen(false),
    },
    {
      title: t('common.share'),
      open: workspace.posterQuote !== '',
      close: () => workspace.setPosterQuote(''),
    },
  ];
  return (
    <>
      {workspace.confirmRegenerateDialog}
      <DetailSpeakerReview workspace={workspace} />
      <ShareSheet
        open={workspace.shareOpen}
        onClose={() => workspace.setShareOpen(false)}
        momentId={meetingId}
        title={moment?.title ?? ''}
        hasRecording={detail?.recording !== undefined}
      />
      {coming.map(({ title, open, close }) => (
        <FloatingSheet key={title} open={open} onClose={close} title={title}>
          <p className="text-muted">{t('notBuilt.hint')}</p>
        </FloatingSheet>
      ))}
    </>
  );
}
