import type { ReactNode } from 'react';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { SummaryLanguageSwitch } from '#features/summary/SummaryLanguageSwitch.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';

export interface SessionMinutesProps {
  document: SummaryDocument | null;
  /** Languages into which the summary can be translated. */
  documentLanguages: readonly string[];
  /** Language of the summary that is shown. Empty for the original. */
  documentLanguage: string;
  onDocumentLanguageChange: (language: string) => void;
  /** Set while the summary is loading in another language. */
  loading: boolean;
  /** Set before the session has begun. */
  upcoming: boolean;
  /** Set while the service is writing the summary. */
  pending: boolean;
  /** Set when the summary takes so long that the page no longer waits for it. */
  pendingTimedOut: boolean;
}

function PendingMinutes() {
  const { t } = useTranslation();
  return (
    <output className="grid justify-items-center gap-2 px-4 py-12 text-center">
      <span className="flex gap-1.5" aria-hidden>
        {[0, 0.25, 0.5].map((delay) => (
          <i
            key={delay}
            className="size-2 rounded-full bg-accent motion-safe:animate-pulse"
            style={{ animationDelay: `${delay}s` }}
          />
        ))}
      </span>
      <b className="font-semibold">{t('conference.minutesPending')}</b>
      <span className="text-sm text-balance text-muted">{t('conference.minutesPendingHint')}</span>
    </output>
  );
}

/** Shows the written summary of a session, or the reason why there is none. */
export function SessionMinutes({
  document,
  documentLanguages,
  documentLanguage,
  onDocumentLanguageChange,
  loading,
  upcoming,
  pending,
  pendingTimedOut,
}: SessionMinutesProps) {
  const { t } = useTranslation();

  function content(): ReactNode {
    if (document) {
      return <SummaryDocumentCard document={document} layout="single" appearance="meeting" />;
    }
    if (pending) return <PendingMinutes />;
    const reason =
      (upcoming && 'noMinutesYet') || (pendingTimedOut && 'minutesUnavailable') || 'noMinutes';
    return (
      <EmptyState
        icon={FileTextIcon}
        title={t(`conference.${reason}`)}
        hint={t(`conference.${reason}Hint`)}
      />
    );
  }

  return (
    <section className="flex h-full min-h-0 flex-col vl-card">
      <header className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 py-3">
        <FileTextIcon size={16} className="text-muted" />
        <h2 className="text-sm font-semibold">{t('detail.summaryTab')}</h2>
        {document && (
          <div className="ml-auto flex items-center gap-2">
            {loading && <Spinner size={14} />}
            <SummaryLanguageSwitch
              languages={documentLanguages}
              value={documentLanguage}
              onChange={onDocumentLanguageChange}
            />
          </div>
        )}
      </header>
      <div
        tabIndex={0}
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pb-4 -outline-offset-2"
      >
        {content()}
      </div>
    </section>
  );
}
