/*
 * Renders structured content of a live summary block in the view that its `type` selects.
 * `StructuredBlock` prepares the speaker mentions of the block and gives the table, cards and
 * timeline a `draw` function, which they call with each text and its JSON pointer. The causal
 * analysis gets the lookup itself, because it hands annotations on to another component. A pointer
 * must follow the field names and indexes of the content exactly, or the text loses its
 * highlights.
 */
import type { ReactNode } from 'react';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';
import {
  annotateJsonSpeakerText,
  type JsonSpeakerMention,
} from '#models/speakers/jsonSpeakerMentions.ts';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { CausalAnalysis } from './CausalAnalysis.tsx';
import type {
  LiveSummaryCardGrid,
  LiveSummaryStructuredContent,
  LiveSummaryTable,
  LiveSummaryTimeline,
} from './structuredContent.ts';

/**
 * Renders a text and highlights the speakers in it. `pointer` is the text's JSON pointer in the content of the block.
 */
type DrawText = (text: string, pointer: string) => ReactNode;

const Heading = ({ children }: { children: ReactNode }) => (
  <h3 className="mb-2 text-sm font-semibold">{children}</h3>
);

/**
 * Without a caption, both the heading and the `aria-label` are left out. The heading stands
 * outside the scrolling box, so it stays in place when a wide table is moved sideways. Pointers
 * count from 0 and leave out the header row: `/rows/1/0` is the first cell of the second body row.
 */
function Table({ table, draw }: { table: LiveSummaryTable; draw: DrawText }) {
  const { caption, headers, rows } = table;
  return (
    <>
      {caption && <Heading>{draw(caption, '/caption')}</Heading>}
      <div ref={focusWhileScrolling} className="overflow-x-auto rounded-md border border-line">
        <table aria-label={caption || undefined} className="w-full text-sm wrap-break-word">
          <thead className="bg-surface text-left">
            <tr>
              {headers.map((header, column) => (
                <th key={column} scope="col" className="px-3 py-2 font-medium">
                  {draw(header, `/headers/${column}`)}
                </th>
              ))}
            </tr>
          </thead>
          <tbody className="divide-y divide-line">
            {rows.map((cells, row) => (
              <tr key={row}>
                {cells.map((cell, column) => (
                  <td key={column} className="px-3 py-2 align-top">
                    {draw(cell, `/rows/${row}/${column}`)}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </>
  );
}

/**
 * Columns are at least 12rem wide, or as wide as the list if that is narrower, and share the
 * remaining space. A list of 40rem has room for three columns, since three with their gaps need
 * 37rem and four would need more than 48rem.
 */
const CardGrid = ({ grid, draw }: { grid: LiveSummaryCardGrid; draw: DrawText }) => (
  <>
    <Heading>{draw(grid.label, '/label')}</Heading>
    <ul className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,12rem),1fr))] gap-2">
      {grid.cards.map(({ title, items }, card) => (
        <li key={card} className="rounded-md border border-line bg-panel p-3">
          <h4 className="text-sm font-medium">{draw(title, `/cards/${card}/title`)}</h4>
          <ul className="mt-1 list-disc pl-4 text-sm text-muted">
            {items.map((item, index) => (
              <li key={index}>{draw(item, `/cards/${card}/items/${index}`)}</li>
            ))}
          </ul>
        </li>
      ))}
    </ul>
  </>
);

/**
 * Each node draws its own piece of the line, which runs a little beyond its bottom edge to reach
 * the dot of the next node. The last node hides its piece, so the line ends there.
 */
const Timeline = ({ timeline, draw }: { timeline: LiveSummaryTimeline; draw: DrawText }) => (
  <>
    <Heading>{draw(timeline.label, '/label')}</Heading>
    <ol>
      {timeline.nodes.map(({ label, description }, node) => (
        <li key={node} className="group relative pb-3 pl-5 last:pb-0">
          <span
            aria-hidden
            className="absolute top-4 bottom-[-0.35rem] left-[0.2rem] w-px bg-line-strong group-last:hidden"
          />
          <span aria-hidden className="absolute top-1.5 left-0 size-2 rounded-full bg-accent" />
          <p className="text-sm font-medium">{draw(label, `/nodes/${node}/label`)}</p>
          {description && (
            <p className="text-sm text-muted">{draw(description, `/nodes/${node}/description`)}</p>
          )}
        </li>
      ))}
    </ol>
  </>
);

/**
 * The mentions refer to `identity.content`. Translated content no longer matches it, so such a
 * block gets no mentions and its texts appear without highlights.
 */
function mentionsOf({ identity, content_translated }: LiveSummaryBlock) {
  if (!identity || content_translated) return undefined;
  const mentions: JsonSpeakerMention[] = identity.json_mentions;
  const names = new Map(Object.entries(identity.names));
  return annotateJsonSpeakerText(identity.content, mentions, names);
}

interface StructuredBlockProps {
  block: LiveSummaryBlock;
  content: LiveSummaryStructuredContent;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows a block that is a table, a group of cards, a timeline or a causal analysis. */
export function StructuredBlock({ block, content, onJumpToSegment }: StructuredBlockProps) {
  const mentions = mentionsOf(block);
  // Adds the run to the annotation found at the pointer. A text without mentions gives undefined,
  // which `draw` passes on, so the text is still shown.
  const annotationAt = (pointer: string) => {
    const annotation = mentions?.get(pointer);
    return annotation && { ...annotation, runId: block.identity?.run_id };
  };
  const draw: DrawText = (text, pointer) => (
    <AnnotatedInlineText text={text} annotation={annotationAt(pointer)} />
  );
  // Each type of content needs its own case, since there is no default view.
  switch (content.type) {
    case 'table':
      return <Table table={content} draw={draw} />;
    case 'card_grid':
      return <CardGrid grid={content} draw={draw} />;
    case 'timeline':
      return <Timeline timeline={content} draw={draw} />;
    case 'causal_analysis':
      // `BlockNode` shows no evidence button for this type, so jumps start from the sources of the
      // branches. If the block has no segments, the callback is withheld and `CausalAnalysis` sets
      // up no jump of its own.
      return (
        <CausalAnalysis
          analysis={content}
          annotationAt={annotationAt}
          onJumpToSegment={block.segment_ids.length > 0 ? onJumpToSegment : undefined}
        />
      );
  }
}
