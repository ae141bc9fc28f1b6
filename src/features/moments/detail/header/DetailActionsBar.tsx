import { useTranslation } from '#texts/texts.ts';
import { Share2Icon } from '#ui/icons/icons.ts';
import { DetailMenu } from './DetailMenu.tsx';
import { DetailToggle } from './DetailToggle.tsx';
import { ExportMenu } from './ExportMenu.tsx';
import { FavoriteToggle } from './FavoriteToggle.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';

/** What can be done with a moment as a whole. */
export function DetailActionsBar({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const { momentId, detail, exports, tab } = workspace;
  const { canCapture } = workspace.offers;
  const hasText = canCapture || detail?.moment.status !== 'failed';
  return (
    <div className="flex items-center gap-1">
      <FavoriteToggle momentId={momentId} />
      <span aria-hidden className="mx-1 h-4 w-px bg-line" />
      <ExportMenu
        onCopy={hasText ? exports.copyFullContent : undefined}
        onWord={hasText ? exports.exportWord : undefined}
        onMarkdown={hasText ? exports.exportMarkdown : undefined}
        onLongImage={canCapture ? exports.exportLongImage : undefined}
        onPdf={canCapture ? exports.exportPdf : undefined}
        onAudio={detail?.recording && exports.exportAudio}
      />
      {workspace.isOwn && (
        <DetailToggle
          label={t('common.share')}
          onClick={() => workspace.openDialog({ kind: 'share' })}
        >
          <Share2Icon size={18} />
        </DetailToggle>
      )}
      <DetailMenu key={tab} workspace={workspace} />
    </div>
  );
}
