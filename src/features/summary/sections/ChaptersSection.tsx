/*
 * Shows the chapters of a summary as a numbered list in a section shell, which also receives their
 * count. Each chapter is wrapped in a block that gets its sources, and its title, summary and key
 * points are drawn inside.
 */
import type { ChapterItem, SummarySection } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { KeyPointList } from '../text/KeyPointList.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import './course.css';

/**
 * Leaves out the summary if it is empty. The key points get the whole chapter as their owner, not
 * just their texts.
 */
const Chapter = ({ chapter }: { chapter: ChapterItem }) => (
  <>
    <strong>
      <AnnotatedField of={chapter} field="title" />
    </strong>
    {chapter.summary && (
      <LineClampText
        text={chapter.summary}
        annotation={chapter.speaker_text?.summary}
        lines={3}
        className="text-muted"
      />
    )}
    <KeyPointList points={chapter.key_points} owner={chapter} />
  </>
);

/**
 * Number and React key both come from the position, so they change if chapters are reordered. The
 * drawn number is hidden from screen readers, since the list is already an ordered one.
 */
export const ChaptersSection = ({ section }: { section: SummarySection<'chapters'> }) => (
  <SummarySectionShell section={section} count={section.chapters.length}>
    <ol className="vl-final-summary-chapters">
      {section.chapters.map((chapter, index) => (
        <li key={index} className="vl-final-summary-chapter">
          <span aria-hidden className="vl-final-summary-chapter__marker">
            {index + 1}
          </span>
          <EvidenceBlock sources={chapter.sources} className="vl-final-summary-chapter__body">
            <Chapter chapter={chapter} />
          </EvidenceBlock>
        </li>
      ))}
    </ol>
  </SummarySectionShell>
);
