import { memo, type ReactNode, useDeferredValue, useMemo } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { cn } from '#ui/base/cn.ts';
import { drawMarkdown } from '#ui/markdown/drawMarkdown.tsx';
import '#ui/markdown/markdown.css';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerAnchor, AnswerLinksContext } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText, type AnswerProgress } from './displayText.ts';
import './references.css';

interface AnswerTextProps {
  message: Pick<ChatMessageView, 'text' | 'pending' | 'references' | 'artifacts'>;
  onOpenReference: (index: number) => void;
}

/** Shows an answer of the assistant, with its citations and with links to the files that the assistant has written. */
export function AnswerText({ message, onOpenReference }: AnswerTextProps) {
  const { text, references, artifacts } = message;
  // Rendering all citations at once would block the page, so React does it in steps when the answer is complete.
  const pending = useDeferredValue(message.pending);
  const parts = answerParts(text);
  const links = useMemo(
    () => ({ references, artifacts, onOpenReference }),
    [references, artifacts, onOpenReference],
  );

  function progressOf(part: string, index: number): AnswerProgress {
    if (pending && index === parts.length - 1) return 'growing';
    // A part without brackets can't contain citations.
    return pending && part.includes('[') ? 'uncited' : 'finished';
  }

  return (
    <AnswerLinksContext value={links}>
      <div
        className={cn(
          'vl-u2-md vl-u2-md--static vl-chat-answer min-w-0',
          isJapanese(text) && 'vl-japanese',
        )}
      >
        <div className="vl-u2-md__doc">
          {parts.map((part, index) => {
            const progress = progressOf(part, index);
            const mayCite = progress === 'finished' && part.includes('[');
            const citations = mayCite ? (references?.length ?? 0) : 0;
            return <AnswerPart key={index} text={part} progress={progress} citations={citations} />;
          })}
        </div>
      </div>
    </AnswerLinksContext>
  );
}

const ownComponents = { a: AnswerAnchor };

interface AnswerPartProps {
  text: string;
  progress: AnswerProgress;
  /** How many sources the part may cite. */
  citations: number;
}

/** Renders again only if this part of the answer has changed. */
const AnswerPart = memo(({ text, progress, citations }: AnswerPartProps): ReactNode =>
  drawMarkdown(answerDisplayText(text, progress), {
    furtherPlugins: [[citationMarkers, { count: citations }]],
    ownComponents,
  }),
);
