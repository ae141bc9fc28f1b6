/*
 * Lets the user thin out a batch of suggested hotwords and accept the remaining ones with a single
 * call. Removing a word only puts its id into local state, without calling the parent, and the
 * undo button brings back all removed words at once. The list, the count on the button and the
 * argument of `onAccept` all come from `items` minus the removed ids, so they agree with each
 * other.
 */
import { useId, useState } from 'react';
import { ReferenceEvidence } from '#features/summary/evidence/ReferenceEvidence.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { PlusIcon, Undo2Icon, XIcon } from '#ui/icons/icons.ts';
import type { Suggestion } from './suggestion.ts';
import './suggestions.css';

interface HotwordBatchReviewProps {
  items: readonly Suggestion[];
  /**
   * Ids of suggestions that can't be changed at the moment. An id that isn't among the visible
   * items has no effect.
   */
  busyIds: readonly string[];
  /** Whether to use less space. */
  compact?: boolean;
  /**
   * Gets only the words that are still visible. The resolved value is ignored, and accepted words
   * stay on screen until the parent takes them out of `items`.
   */
  onAccept: (suggestions: readonly Suggestion[]) => Promise<unknown>;
}

/** Shows suggested hotwords. The user can remove some of them, and then accepts the rest with one button. */
export function HotwordBatchReview({
  items,
  busyIds,
  compact = false,
  onAccept,
}: HotwordBatchReviewProps) {
  const { t } = useTranslation();
  const headingId = useId();
  // Ids are kept when `items` changes, so a removed word that is passed in again stays hidden
  // until undo.
  const [removed, setRemoved] = useState<readonly string[]>([]);
  const [importing, run] = useOneAtATime();
  // This has to come after the hooks, because React needs the same hooks in each render, also when
  // `items` becomes empty.
  if (items.length === 0) return null;

  // With items a, b and c, removing b leaves a and c: the button counts 2, and the undo button
  // appears because 2 < 3. If all are removed, the section stays, so undo is still possible.
  const visible = items.filter(({ suggestion_id }) => !removed.includes(suggestion_id));
  const isBusy = ({ suggestion_id }: Suggestion) => busyIds.includes(suggestion_id);
  // The compact variant is shown in a section that already has a heading.
  const Heading = compact ? 'h4' : 'h2';
  // A busy word that the user has removed doesn't hold up the rest.
  const isWaiting = importing || visible.some(isBusy);

  return (
    <section aria-labelledby={headingId} className={cn('grid', compact ? 'gap-3' : 'gap-4')}>
      <Heading id={headingId} className={compact ? 'sr-only' : 'text-sm font-medium'}>
        {t('suggestions.hotwordBatch.title')}
      </Heading>
      {visible.length > 0 && (
        <ul className="flex flex-wrap gap-2">
          {visible.map((item) => {
            const { suggestion_id, hotword, evidence } = item;
            const phrase = hotword?.phrase ?? '';
            return (
              <li
                key={suggestion_id}
                className={cn(
                  'vl-suggested-word flex max-w-full items-center rounded-full bg-surface ps-3.5 text-sm',
                  isBusy(item) && 'opacity-50',
                )}
              >
                <span className="truncate py-1.5" data-tooltip={phrase}>
                  {phrase}
                </span>
                <ReferenceEvidence evidence={evidence} />
                <IconButton
                  tooltip={t('suggestions.hotwordBatch.remove')}
                  aria-label={t('suggestions.hotwordBatch.removePhrase', { phrase })}
                  disabled={importing || isBusy(item)}
                  className="size-9 rounded-full text-faint hover:text-danger pointer-coarse:size-11"
                  onClick={() => setRemoved([...removed, suggestion_id])}
                >
                  <XIcon size={14} />
                </IconButton>
              </li>
            );
          })}
        </ul>
      )}
      <div className="flex items-center gap-2">
        <Button
          size={compact ? 'sm' : 'md'}
          variant={compact ? 'secondary' : 'primary'}
          loading={isWaiting}
          disabled={visible.length === 0}
          onClick={() => void run(() => onAccept(visible))}
        >
          <PlusIcon size={15} />
          {t('suggestions.hotwordBatch.import', { n: visible.length })}
        </Button>
        {visible.length < items.length && (
          <IconButton
            aria-label={t('suggestions.hotwordBatch.restore')}
            className="vl-reach size-8 text-muted hover:bg-surface"
            onClick={() => setRemoved([])}
          >
            <Undo2Icon size={15} />
          </IconButton>
        )}
      </div>
    </section>
  );
}
