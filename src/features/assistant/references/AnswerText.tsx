import { memo, type ReactNode, useEffect, useMemo, useState } from 'react';
import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { isJapanese } from '#i18n/hanFonts.ts';
import { cn } from '#ui/base/cn.ts';
import '#ui/markdown/markdown.css';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerLinksContext } from './AnswerAnchor.tsx';
import { citationCount, drawAnswerPart, drawGrowingPart } from './answerPart.ts';
import { answerParts } from './answerParts.ts';
import { answerDisplayText, type AnswerProgress } from './displayText.ts';
import './references.css';

interface AnswerTextProps {
  message: Pick<ChatMessageView, 'text' | 'pending' | 'references' | 'artifacts'>;
  onOpenReference: (index: number) => void;
}

/**
 * The number of paragraphs in one group. While an answer is growing, the browser has to lay out only the last group
 * again.
 */
const groupSize = 12;

/**
 * Returns how many groups of paragraphs may show citations. The number grows step by step after the answer is complete,
 * because rendering all citations at once would block the page.
 */
function useFinishedGroups(pending: boolean, groups: number): number {
  const [finished, setFinished] = useState(pending ? 0 : groups);
  const isFinishing = !pending && finished < groups;
  useEffect(() => {
    if (!isFinishing) return undefined;
    const timer = setTimeout(() => setFinished(finished + 1));
    return () => clearTimeout(timer);
  }, [isFinishing, finished]);
  return pending ? 0 : finished;
}

/** Returns how a part is shown before its group is finished. A part without brackets can't contain citations. */
function progressInGroup(part: string, isLast: boolean): AnswerProgress {
  if (isLast) return 'growing';
  return part.includes('[') ? 'uncited' : 'finished';
}

/** Shows an answer of the assistant, with its citations and with links to the files that the assistant has written. */
export function AnswerText({ message, onOpenReference }: AnswerTextProps) {
  const { text, references, artifacts } = message;
  const parts = answerParts(text);
  const groups = splitIntoChunks(parts, groupSize);
  const finished = useFinishedGroups(message.pending ?? false, groups.length);
  const links = useMemo(
    () => ({ references, artifacts, onOpenReference }),
    [references, artifacts, onOpenReference],
  );
  return (
    <AnswerLinksContext value={links}>
      <div
        className={cn(
          'vl-u2-md vl-u2-md--static vl-chat-answer min-w-0',
          isJapanese(text) && 'vl-japanese',
        )}
      >
        {groups.map((group, place) => (
          <div key={place} className="vl-u2-md__doc">
            {/* Keeps the top margin of the next paragraph, because the first element of a text has none. */}
            {place > 0 && <span hidden />}
            {group.map((part, index) => {
              const isLast = place * groupSize + index === parts.length - 1;
              const progress = place < finished ? 'finished' : progressInGroup(part, isLast);
              const citations = progress === 'finished' ? citationCount(part, references) : 0;
              return (
                <AnswerPart key={index} text={part} progress={progress} citations={citations} />
              );
            })}
          </div>
        ))}
      </div>
    </AnswerLinksContext>
  );
}

interface AnswerPartProps {
  text: string;
  progress: AnswerProgress;
  citations: number;
}

/** Renders again only if this part of the answer has changed. */
const AnswerPart = memo(({ text, progress, citations }: AnswerPartProps): ReactNode => {
  const shown = answerDisplayText(text, progress);
  return progress === 'finished' ? drawAnswerPart(shown, citations) : drawGrowingPart(shown);
});
