/*
 * Chooses the component that shows a section, and puts it into a block coloured by position.
 * `SummarySectionView` first offers the section to the renderer from `SectionRenderContext`,
 * together with a callback for the usual view. `DefaultView` is that usual view: it handles the
 * kinds that need extra props or show nothing, and looks up the others in `views`.
 */
import { type ComponentType, memo, useContext } from 'react';
import type { SummarySection, SummarySectionKind } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { ChaptersSection } from '../sections/ChaptersSection.tsx';
import { ConflictsSection } from '../sections/ConflictsSection.tsx';
import { DecisionsSection } from '../sections/DecisionsSection.tsx';
import { ExamplesSection } from '../sections/ExamplesSection.tsx';
import { FlowchartSection } from '../sections/FlowchartSection.tsx';
import { FullContentSection } from '../sections/FullContentSection.tsx';
import { KnowledgePointsSection } from '../sections/KnowledgePointsSection.tsx';
import { MeetingOverviewSection } from '../sections/MeetingOverviewSection.tsx';
import { MindmapSection } from '../sections/MindmapSection.tsx';
import { PracticeSection } from '../sections/PracticeSection.tsx';
import { QuestionsSection } from '../sections/QuestionsSection.tsx';
import { QuotesSection } from '../sections/QuotesSection.tsx';
import { RisksSection } from '../sections/RisksSection.tsx';
import { SpeakersSection } from '../sections/SpeakersSection.tsx';
import { TableSection } from '../sections/TableSection.tsx';
import { TimelineSection } from '../sections/TimelineSection.tsx';
import { type ChangeTaskStatus, TodoSection } from '../sections/TodoSection.tsx';
import { TopicsSection } from '../sections/TopicsSection.tsx';
import { UnknownSection } from '../sections/UnknownSection.tsx';
import { SectionRenderContext } from './contexts.ts';
import { sectionTone } from './sectionTone.ts';

/**
 * The kinds whose component needs nothing but the section. `DefaultView` handles the excluded ones
 * itself.
 */
type PlainKind = Exclude<SummarySectionKind, 'todo' | 'meeting_overview' | 'knowledge_graph'>;

/**
 * The mapped type demands an entry for each plain kind, so a new kind doesn't compile until it is
 * added here or excluded above.
 */
const views: { [Kind in PlainKind]: ComponentType<{ section: SummarySection<Kind> }> } = {
  decisions: DecisionsSection,
  risks_issues: RisksSection,
  conflicts: ConflictsSection,
  full_content: FullContentSection,
  mindmap: MindmapSection,
  flowchart: FlowchartSection,
  questions: QuestionsSection,
  knowledge_points: KnowledgePointsSection,
  examples: ExamplesSection,
  practice: PracticeSection,
  topics: TopicsSection,
  chapters: ChaptersSection,
  timeline: TimelineSection,
  table: TableSection,
  quotes: QuotesSection,
  speakers: SpeakersSection,
  unknown: UnknownSection,
};

interface SummarySectionViewProps {
  section: SummarySection;
  /** Position in the summary, which decides the colour. */
  index?: number;
  /** Set when the participants are shown elsewhere. */
  hideParticipants?: boolean;
  onTaskStatusChange?: ChangeTaskStatus;
  busyTaskIds?: readonly string[];
}

function DefaultView({
  section,
  hideParticipants,
  onTaskStatusChange,
  busyTaskIds,
}: SummarySectionViewProps) {
  // Also narrows the type, without which the lookup in `views` wouldn't compile.
  if (section.kind === 'knowledge_graph') return null;
  if (section.kind === 'todo')
    return (
      <TodoSection
        section={section}
        onStatusChange={onTaskStatusChange}
        busyTaskIds={busyTaskIds}
      />
    );
  if (section.kind === 'meeting_overview')
    return <MeetingOverviewSection section={section} hideParticipants={hideParticipants} />;
  // TypeScript can't see that the looked-up component matches this section's kind, so the cast
  // says so. The type of `views` guarantees the match.
  const View = views[section.kind] as ComponentType<{ section: SummarySection }>;
  return <View section={section} />;
}

/** Shows a section with the component for its kind. */
export const SummarySectionView = memo(function SummarySectionView(props: SummarySectionViewProps) {
  const { section, index = 0 } = props;
  const renderSection = useContext(SectionRenderContext);
  // Leaves before the wrapper is created, so that no empty coloured block remains.
  if (section.kind === 'knowledge_graph') return null;
  // `section` must come after the spread, or the original would replace the `version` that a
  // renderer passes.
  const renderDefault = (version: SummarySection = section) => (
    <DefaultView {...props} section={version} />
  );
  // `??` shows the usual view for null as well as undefined, so a renderer can't hide a section by
  // returning null.
  return (
    <div className={cn('vl-final-summary-section', sectionTone(index))}>
      {renderSection?.(section, renderDefault) ?? renderDefault()}
    </div>
  );
});
