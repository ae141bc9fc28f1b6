/*
 * Builds the row of buttons above a moment. The workspace supplies the loaded moment, the export
 * functions and what the user is offered, and the bar turns these into handlers that are either
 * given or undefined. The export menu hides what has no handler, and itself if nothing is left.
 * The favourite is separate from the workspace: it's kept in a record on the device, which is also
 * how several windows stay in step.
 */
import { useEffect, useState } from 'react';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { useTranslation } from '#i18n/texts.ts';
import { recordSummaryFavorite } from '#transport/telemetry/behaviorAnalytics.ts';
import { cn } from '#ui/base/cn.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  CopyIcon,
  DownloadIcon,
  FileHeadphoneIcon,
  FileTextIcon,
  FileTypeIcon,
  ImageIcon,
  Share2Icon,
  StarIcon,
} from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { DetailMenu } from './DetailMenu.tsx';
import { DetailToggle } from './DetailToggle.tsx';

/**
 * A missing handler is the only way to say that an export isn't available, so there are no
 * separate flags to keep in line.
 */
interface ExportMenuProps {
  onCopy?: () => void;
  onWord?: () => void;
  onMarkdown?: () => void;
  onLongImage?: () => void;
  onPdf?: () => void;
  onAudio?: () => void;
}

/** Menu with all exports of a moment. An entry without a handler is hidden. */
function ExportMenu(handlers: ExportMenuProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const entries = [
    { label: t('detail.copyFull'), Icon: CopyIcon, run: handlers.onCopy },
    { label: t('detail.exportWord'), Icon: FileTextIcon, run: handlers.onWord },
    { label: t('detail.exportMarkdown'), Icon: DownloadIcon, run: handlers.onMarkdown },
    { label: t('detail.exportLongImage'), Icon: ImageIcon, run: handlers.onLongImage },
    { label: t('detail.exportPdf'), Icon: FileTypeIcon, run: handlers.onPdf },
    { label: t('detail.exportAudio'), Icon: FileHeadphoneIcon, run: handlers.onAudio },
  ];
  const label = t('detail.exportOptions');
  // For example, a failed moment without a recording and without `canCapture` has no handler at
  // all, so the button goes too. The hooks have to stay above this return.
  if (entries.every(({ run }) => !run)) return null;
  return (
    <DropdownMenu.Root open={open} onOpenChange={setOpen} modal={false}>
      <DropdownMenu.Trigger>
        <DetailToggle label={label} pressed={open}>
          <DownloadIcon size={18} />
        </DetailToggle>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content align="end" aria-label={label}>
        {entries.map(
          ({ label: text, Icon, run }) =>
            run && (
              <DropdownMenu.Item key={text} onSelect={run}>
                <Icon size={16} />
                {text}
              </DropdownMenu.Item>
            ),
        )}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}

/** Stores on this device whether the moment is a favourite. */
const momentReaction = (momentId: number) =>
  storedRecord(`vorlane.moment_reaction.${momentId}`, (stored) => ({
    fav: isRecord(stored) && stored.fav === true,
  }));

/**
 * Keeps the shown state in React and the lasting one in the device's record. A click writes both,
 * while a change from another window only arrives through the record.
 */
function FavoriteToggle({ momentId }: { momentId: number }) {
  const { t } = useTranslation();
  const show = useToast();
  // The function form reads the storage for the first render only, not on each one.
  const [favorite, setFavorite] = useState(() => momentReaction(momentId).read().fav);
  // Separate from `favorite`, so the star gets its extra class after a click here but not when a
  // stored favourite is first shown.
  const [turnedOn, setTurnedOn] = useState(false);
  useEffect(() => {
    // Update the button when another window changes the favourite.
    const reaction = momentReaction(momentId);
    // Reads the record again instead of relying on what the notification carries. The returned
    // value is the effect's cleanup and ends the subscription.
    return reaction.follow(() => setFavorite(reaction.read().fav));
  }, [momentId]);
  function flip() {
    // Computed once, so the button, the record, the analytics and the message all get the same
    // value.
    const fav = !favorite;
    setFavorite(fav);
    setTurnedOn(fav);
    momentReaction(momentId).write({ fav });
    recordSummaryFavorite(momentId, fav);
    show(t(fav ? 'detail.favAdded' : 'detail.favRemoved'), 'success');
  }
  return (
    <DetailToggle label={t('detail.favorite')} pressed={favorite} onClick={flip}>
      <StarIcon
        size={18}
        className={cn(favorite && 'fill-current text-warn', turnedOn && 'vl-detail-star')}
      />
    </DetailToggle>
  );
}

/** Shows the buttons for favourite, export and sharing, and the menu with further actions. */
export function DetailActionsBar({ workspace }: { workspace: MomentWorkspace }) {
  // The menu at the end is keyed by the tab, so it's mounted afresh when the user switches tabs.
  const { t } = useTranslation();
  const { momentId, detail, exports, tab } = workspace;
  const { canCapture } = workspace.offers;
  // Preparing to share may take a while. `run` keeps a second click from starting it again, and
  // `isSaving` shows the progress on the button.
  const [isSaving, run] = useOneAtATime();
  // Passed to `beforeSharing` as a callback, which leaves it to that function when the sheet
  // opens.
  const openShareSheet = () => workspace.openDialog({ kind: 'share' });
  // While the moment is loading, `undefined !== 'failed'` is true, so the text exports are offered
  // already. A failed moment keeps them only with `canCapture`, which the image and the PDF always
  // need.
  const hasText = canCapture || detail?.moment.status !== 'failed';
  return (
    <div className="flex items-center gap-1">
      <FavoriteToggle momentId={momentId} />
      <span aria-hidden className="mx-1 h-4 w-px bg-line max-sm:hidden" />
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
          loading={isSaving}
          onClick={() => void run(() => exports.beforeSharing(openShareSheet))}
        >
          <Share2Icon size={18} />
        </DetailToggle>
      )}
      <DetailMenu key={tab} workspace={workspace} />
    </div>
  );
}
