/*
 * Shows one entry with its text, source and visibility, and offers to edit or delete it. The row
 * never changes the list itself: editing is passed to `onEdit`, and a deletion runs from the
 * confirmation through the service to `onDeleted`, where the owner of the list removes the entry.
 * While a deletion is running, both buttons are disabled.
 */
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import {
  BookOpenIcon,
  Building2Icon,
  ExternalLinkIcon,
  FileTextIcon,
  LinkIcon,
  LockIcon,
} from '#ui/icons/icons.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';
import { safeKnowledgeSourceHref } from './draft.ts';

/**
 * Needs an icon for each possible `source_type`, because React can't render a component that is
 * undefined. The same holds for the visibilities below.
 */
const sourceIcons = { manual: BookOpenIcon, file: FileTextIcon, link: LinkIcon };
const visibilityIcons = { organization: Building2Icon, private: LockIcon };

interface KnowledgeEntryRowProps {
  entry: KnowledgeEntryRecord;
  /** Whether the user has written the entry. */
  mine: boolean;
  /**
   * Comes from the page, which renders the dialog once for all rows.
   */
  confirm: Confirm;
  onEdit: () => void;
  /**
   * Called once the entry no longer exists in the service, even if somebody else had deleted it
   * before.
   */
  onDeleted: () => void;
}

export function KnowledgeEntryRow({
  entry,
  mine,
  confirm,
  onEdit,
  onDeleted,
}: KnowledgeEntryRowProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { saving, save } = useSaving();
  const { id, title, content, source_type, source_uri, visibility } = entry;
  // Falls back to the creation time for an entry without a time of change. If both are absent, the
  // row shows no time.
  const time = entry.updated_at ?? entry.created_at;
  // Undefined for a source such as "Shelf 3", in which case the row shows the source type as plain
  // text instead of a link.
  const href = safeKnowledgeSourceHref(source_uri);
  const SourceIcon = sourceIcons[source_type];
  const VisibilityIcon = visibilityIcons[visibility];
  const source = t(`enterprise.sourceType.${source_type}`);

  async function remove(): Promise<void> {
    const isConfirmed = await confirm({
      title: t('enterprise.deleteTitle'),
      description: t('enterprise.deleteDescription', { title }),
      confirmLabel: t('common.delete'),
      danger: true,
    });
    if (!isConfirmed) return;
    // The order matters: a failed deletion leaves this function before `onDeleted`, so the row
    // stays in the list and no success is reported.
    await save(async () => {
      // An entry that is already gone counts as deleted, since the user's wish is fulfilled.
      await knowledgeApi.deleteKnowledge(id).catch(ignoreNotFound);
      onDeleted();
      show(t('enterprise.deleted'), 'success');
    }, t('common.deleteFailed'));
  }

  return (
    <li className="flex items-start gap-2 py-3 pr-2 pl-4">
      <div className="grid min-w-0 flex-1 gap-1">
        <h2 className="font-medium wrap-anywhere">{title}</h2>
        <p className="line-clamp-3 whitespace-pre-line text-muted wrap-anywhere">{content}</p>
        <p className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs text-muted">
          {mine && <span>{t('enterprise.createdByMe')}</span>}
          {time && (
            <time dateTime={time}>{t('enterprise.updatedAt', { date: formatDate(time) })}</time>
          )}
          <span className="flex items-center gap-1">
            <SourceIcon size={13} aria-hidden />
            {href ? (
              <a
                className="vl-reach flex items-center gap-1 underline underline-offset-2 hover:text-ink"
                href={href}
                target="_blank"
                rel="noopener noreferrer"
              >
                {source}
                <ExternalLinkIcon size={12} aria-hidden />
              </a>
            ) : (
              source
            )}
          </span>
          <span className="flex items-center gap-1">
            <VisibilityIcon size={13} aria-hidden />
            {t(`enterprise.visibilityType.${visibility}`)}
          </span>
        </p>
      </div>
      <div className="flex shrink-0 pointer-coarse:gap-3">
        <EditIconButton
          className="vl-reach"
          label={t('common.editNamed', { name: title })}
          tooltip={t('common.edit')}
          disabled={saving}
          onClick={onEdit}
        />
        <DeleteIconButton
          className="vl-reach"
          label={t('common.deleteNamed', { name: title })}
          title={t('common.delete')}
          disabled={saving}
          onClick={() => void remove()}
        />
      </div>
    </li>
  );
}
