import { memo, type ReactNode, useMemo, useState } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { summaryLead } from '#models/summary/summaryLead.ts';
import { cn } from '#ui/base/cn.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { ParticipantList } from '../sections/ParticipantList.tsx';
import type { ChangeTaskStatus } from '../sections/TodoSection.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { actionSectionsFirst, withoutKnowledgeGraph } from './shownSections.ts';
import { SummaryColumns } from './SummaryColumns.tsx';
import './summaryCard.css';
import { SummarySectionView } from './SummarySectionView.tsx';
import { summarySpeakerNames } from './summarySpeakerNames.ts';
import { SummaryTableOfContents, type TableOfContentsControl } from './SummaryTableOfContents.tsx';

interface SummaryIntroProps {
  /** The document whose title is shown. */
  document?: SummaryDocument;
  lead: string;
  /** Whether the summary consists only of the lead, the text before the sections. */
  isWhole: boolean;
}

/** Shows the title of a summary, and the lead before its sections. */
const SummaryIntro = ({ document, lead, isWhole }: SummaryIntroProps) => (
  <header className="vl-final-summary-intro">
    {document && (
      <h2>
        <AnnotatedField of={document} field="title" />
      </h2>
    )}
    {lead && (isWhole ? <ClampedMarkdown text={lead} lines={12} /> : <LineClampText text={lead} />)}
  </header>
);

interface SummaryDocumentCardProps {
  document?: SummaryDocument;
  /** Short summary of the moment. */
  summary?: string;
  /** Whether to show the title, for a page that doesn't show it above the card. */
  showTitle?: boolean;
  /** Shown before the first section. */
  leadingSection?: ReactNode;
  layout?: 'columns' | 'single';
  animateEntrance?: boolean;
  maxColumns?: number;
  showTableOfContents?: boolean;
  /** Set when the caller folds the table of contents itself. */
  tableOfContentsControl?: TableOfContentsControl;
  /** With `meeting`, the participants are listed above all sections. */
  appearance?: 'meeting';
  /** Whether to say that the text was written by AI. */
  aiNotice?: boolean;
  onTaskStatusChange?: ChangeTaskStatus;
  /** Ids of tasks whose change is being saved. */
  busyTaskIds?: readonly string[];
}

/** Shows a summary. The contexts in `contexts.ts` add actions, such as editing. */
export const SummaryDocumentCard = memo(function SummaryDocumentCard({
  document,
  summary = '',
  showTitle = false,
  leadingSection,
  layout = 'columns',
  animateEntrance = true,
  maxColumns,
  showTableOfContents = false,
  tableOfContentsControl,
  appearance,
  aiNotice = false,
  onTaskStatusChange,
  busyTaskIds,
}: SummaryDocumentCardProps) {
  const { t } = useTranslation();
  const [collapsed, setCollapsed] = useState(false);
  const japanese = useMemo(
    () => isJapanese(summary + JSON.stringify(document?.sections)),
    [summary, document],
  );
  const names = useMemo(() => (document ? summarySpeakerNames(document) : []), [document]);
  const sections = useMemo(() => {
    const shown = withoutKnowledgeGraph(document?.sections ?? []);
    return layout === 'single' ? actionSectionsFirst(shown) : shown;
  }, [document, layout]);
  const lead = useMemo(
    () => summaryLead(summary, sections, document?.title),
    [summary, sections, document],
  );
  if (!lead && sections.length === 0 && !leadingSection) return null;

  const titled = showTitle && document?.title ? document : undefined;
  const isMeeting = appearance === 'meeting';
  const participants = isMeeting
    ? sections.flatMap((section) =>
        section.kind === 'meeting_overview' && section.participants.length > 0 ? [section] : [],
      )
    : [];
  const frame = (
    <div className={cn('vl-final-summary-frame', { 'is-arriving': animateEntrance })}>
      {(titled || lead) && (
        <SummaryIntro document={titled} lead={lead} isWhole={sections.length === 0} />
      )}
      {participants.map((section) => (
        <ParticipantList key={section.id} participants={section.participants} />
      ))}
      <SummaryColumns
        sections={sections}
        leadingSection={leadingSection}
        layout={layout}
        maxColumns={maxColumns}
        renderSection={(section, index) => (
          <SummarySectionView
            section={section}
            index={index}
            hideParticipants={isMeeting}
            onTaskStatusChange={onTaskStatusChange}
            busyTaskIds={busyTaskIds}
          />
        )}
      />
      {aiNotice && <p className="vl-final-summary-ai-notice">{t('detail.summaryAiNotice')}</p>}
    </div>
  );

  const contents = tableOfContentsControl ?? {
    collapsed,
    onToggle: () => setCollapsed(!collapsed),
  };
  return (
    <PersonToneProvider names={names}>
      <div className={cn('vl-final-summary', japanese && 'vl-japanese')}>
        {showTableOfContents && sections.length > 0 ? (
          <div className={cn('vl-final-summary-body', { 'is-toc-collapsed': contents.collapsed })}>
            <SummaryTableOfContents {...contents} sections={sections} />
            {frame}
          </div>
        ) : (
          frame
        )}
      </div>
    </PersonToneProvider>
  );
});
