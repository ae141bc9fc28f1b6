/*
 * Turns the references of an answer into a numbered list whose rows open what they cite. The list
 * fetches the cited transcripts once for all rows, and each row looks up its own words there,
 * falling back to the text of the citation. A row's target is a moment, a web page or a path in
 * the application, tried in this order; without a target, the row is plain text. The item can also
 * select a row, which is highlighted and scrolled into view.
 */
import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import { referenceSourceIcons } from '#features/assistant/references/referenceSourceIcons.ts';
import { markdownPreviewText } from '#features/moments/display/markdownPreviewText.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import type { ReviewItemOf } from '../layout/reviewItems.ts';
import { openInShellReview, useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { type CitedTranscripts, citedWords, targetOfReference } from './citedSource.ts';
import { useCitedTranscripts } from './useCitedTranscripts.ts';

/** Lists the sources that an answer of the assistant cites. */
export function SourcesReview({ item }: { item: ReviewItemOf<'sources'> }) {
  const { references, index: selected, seq } = item;
  const transcripts = useCitedTranscripts(references);
  const list = useRef<HTMLOListElement>(null);
  // `seq` isn't read inside, but a new value scrolls to the same row again, for example after the
  // user has scrolled away from it. An index beyond the list does nothing.
  useEffect(() => {
    if (selected !== undefined)
      list.current!.children[selected]?.scrollIntoView({ block: 'nearest' });
  }, [selected, seq]);
  return (
    <ol ref={list} className="flex h-full flex-col gap-1 overflow-y-auto p-3">
      {references.map((reference, index) => (
        <SourceRow
          key={index}
          number={index + 1}
          reference={reference}
          transcripts={transcripts}
          selected={index === selected}
        />
      ))}
    </ol>
  );
}

interface SourceRowProps {
  number: number;
  reference: ProfileChatReference;
  transcripts: CitedTranscripts;
  selected: boolean;
}

function SourceRow({ number, reference, transcripts, selected }: SourceRowProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { moment, webPage, path } = targetOfReference(reference);
  const { speaker, startMs, text } = citedWords(reference, transcripts);
  // `||` also skips empty strings, so a reference with a blank title shows its site name, or else
  // the translated name of its source.
  const title =
    reference.title || reference.site_name || t(`chat.referenceSource.${reference.source}`);
  // A start of 65000 ms is passed on as 65 seconds. A start of 0 still counts as a time, while
  // undefined leaves it out, and the dot appears only between two existing parts.
  const said = [speakerLabel(speaker), startMs !== undefined && formatClock(startMs / 1000)]
    .filter(Boolean)
    .join(' · ');
  const Icon = referenceSourceIcons[reference.source];

  // Opens the moment in the pane if possible. If there is none, or the pane didn't take it, the
  // web page comes next and then the path.
  function open() {
    const shown =
      moment &&
      openInShellReview({ ...moment, title: moment.title || t('ui2.shell.review.kinds.moment') });
    if (shown) return;
    // `noopener` and `noreferrer` keep the new page from reaching this window and from learning
    // its address.
    if (webPage) window.open(webPage, '_blank', 'noopener,noreferrer');
    else if (path) {
      // Uncover the page first, or a pane lying over it would hide the page that the user is going
      // to.
      useShellLayoutStore.getState().uncoverPage();
      void navigate(path);
    }
  }

  const content = (
    <>
      <span className="w-4 shrink-0 pt-0.5 text-end text-xs text-faint tabular-nums">{number}</span>
      <Icon size={16} className="mt-0.5 shrink-0 text-muted" />
      <span className="flex min-w-0 flex-col gap-0.5">
        <span className="font-medium wrap-anywhere">
          {title}
          {webPage && <ArrowUpRightIcon size={13} className="ml-1 inline text-faint" />}
        </span>
        {said && <span className="text-xs text-muted">{said}</span>}
        <span className="line-clamp-4 text-muted wrap-anywhere">{markdownPreviewText(text)}</span>
      </span>
    </>
  );
  const look = cn('flex w-full gap-2.5 rounded-md p-2.5 text-start', selected && 'bg-accent-soft');
  // Use undefined instead of false, so that React leaves the attribute out of unselected rows.
  return (
    <li aria-current={selected || undefined}>
      {moment || webPage || path ? (
        <button
          type="button"
          aria-label={t('common.labelled', {
            label: t('chat.referenceNumber', { n: number }),
            value: title,
          })}
          className={cn(look, 'transition-colors', !selected && 'hover:bg-surface')}
          onClick={open}
        >
          {content}
        </button>
      ) : (
        <div className={look}>{content}</div>
      )}
    </li>
  );
}
