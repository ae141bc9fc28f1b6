/*
 * Shows the topics of a section as a numbered list, with the number of topics in the shell. Titles
 * and summaries can be edited in place, and each topic is wrapped in a block with its sources. The
 * order of the array decides everything visible about rank: the numbers and the bookmark at the
 * first topic both come from the index.
 */
import type { SummarySection, TopicItem } from '#models/summary/records.ts';
import { BookmarkIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { EditableSummaryField } from '../text/EditableSummaryField.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import './topics.css';

/**
 * The visible number starts at 1, while the index in the edit path starts at 0. The topic shown as
 * 3 is edited at index 2.
 */
function Topic({ topic, index }: { topic: TopicItem; index: number }) {
  // Addresses the topic by position, so the caller has to pass the index within the unfiltered
  // list. With a filtered one, an edit would reach another topic.
  const path = ['topicsTemplate', 'topics', index];
  return (
    <>
      <span className="vl-final-summary-topic__number">{index + 1}</span>
      <div className="grid min-w-0 flex-1 gap-1 wrap-anywhere">
        <div className="flex items-center gap-1.5 font-semibold">
          <div className="min-w-0">
            <EditableSummaryField path={[...path, 'title']} text={topic.title} limit={512} plain>
              <AnnotatedField of={topic} field="title" />
            </EditableSummaryField>
          </div>
          {index === 0 && (
            <BookmarkIcon
              size={13}
              fill="currentColor"
              aria-hidden
              className="shrink-0 text-accent"
            />
          )}
        </div>
        <LineClampText
          text={topic.summary}
          annotation={topic.speaker_text?.summary}
          className="text-muted"
          editField={{ path: [...path, 'summary'], limit: 8192 }}
        />
      </div>
    </>
  );
}

/** Shows the topics of a conversation, the most important first. */
export const TopicsSection = ({ section }: { section: SummarySection<'topics'> }) => (
  <SummarySectionShell section={section} count={section.topics.length}>
    <div className="vl-final-summary-topics">
      {section.topics.map((topic, index) => (
        <EvidenceBlock key={index} sources={topic.sources} className="vl-final-summary-topic">
          <Topic topic={topic} index={index} />
        </EvidenceBlock>
      ))}
    </div>
  </SummarySectionShell>
);
