/*
 * Lists the moments offered for a mention, with a status line below. Options, selection and
 * loading state come from `composer.mentions`, and a click hands the moment back through `pick`.
 * The focus stays in the text field, so the selected option is marked by `index` and not by the
 * focus.
 */
import { formatShortDateTime } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { NotebookTextIcon } from '#ui/icons/icons.ts';
import { PanelOption } from './PanelOption.tsx';
import type { Composer } from './useComposer.ts';

function Status({ mentions }: Composer) {
  const { t } = useTranslation();
  const { isFull, failed, loading, retry } = mentions;
  // Nothing is drawn in the normal case. Otherwise the limit comes before a failure, and a failure
  // before loading, so the retry button appears only if there is still room for another moment.
  if (!isFull && !failed && !loading) return null;
  return (
    <output className="flex items-center gap-2 border-t border-line px-3 py-2 text-xs text-muted">
      {isFull ? t('chat.mentionLimit') : t(failed ? 'chat.mentionFailed' : 'common.loading')}
      {!isFull && failed && (
        <Button variant="link" size="sm" className="text-xs" onClick={() => void retry()}>
          {t('common.retry')}
        </Button>
      )}
    </output>
  );
}

/** The moments that the user may mean. */
export function MomentMentionPanel({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  // The `id` prefix keeps the element ids of one composer apart from those of another. Options are
  // numbered from zero, in step with `mentions.index`.
  const { id, mentions } = composer;
  return (
    <>
      <div
        id={`${id}-mentions`}
        // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- the focus stays where the user writes
        role="listbox"
        aria-label={t('chat.mentionTitle')}
        className="min-h-0 overflow-y-auto p-1"
      >
        {mentions.options.map((moment, index) => (
          <PanelOption
            key={moment.id}
            id={`${id}-mention-${index}`}
            selected={index === mentions.index}
            disabled={mentions.isFull}
            onPick={() => mentions.pick(moment)}
          >
            <NotebookTextIcon size={16} className="text-muted" />
            <span className="min-w-0 flex-1 truncate">{moment.title}</span>
            <span className="text-xs text-faint tabular-nums">
              {formatShortDateTime(moment.occurred_at || moment.created_at)}
            </span>
          </PanelOption>
        ))}
      </div>
      <Status {...composer} />
    </>
  );
}
