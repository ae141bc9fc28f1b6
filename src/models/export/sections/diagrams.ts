/*
 * Writes timelines, graphs, tables and mind maps as lines of Markdown. The `mode` decides whether
 * a flowchart or mind map becomes Mermaid code or a list that reads well without a diagram. Tables
 * and knowledge graphs come out the same in any mode.
 */
import type { MindmapItem } from '#models/summary/records.ts';
import { statement } from '#ui/markdown/statement.ts';
import { flowchartMermaid, mindmapMermaid } from '../mermaid.ts';
import type { SectionWriters } from './sectionWriter.ts';
import { arrow, fenced, instant, joinParts, table, titled } from './wording.ts';

/**
 * Two spaces for a level match the width of "- ", so that children nest under their parent.
 */
const nestedList = ({ title, content, children }: MindmapItem, depth = 0): string[] => [
  `${'  '.repeat(depth)}- ${titled(title, content)}`,
  ...children.flatMap((child) => nestedList(child, depth + 1)),
];

/** Writes the sections that the page shows as diagrams. */
export const diagramWriters: SectionWriters<
  'timeline' | 'flowchart' | 'table' | 'mindmap' | 'knowledge_graph'
> = {
  timeline({ events }, { mode }) {
    // In Markdown the empty line ends the quote, so the events become separate quotes with an
    // arrow between them. Otherwise the arrow is quoted too, and one quote holds the whole
    // timeline.
    const between = mode === 'markdown' ? ['', `${'\u2003'.repeat(4)}↓`] : ['> ↓'];
    return events.flatMap(({ title, content, time, time_is_text }, index) => [
      ...(index > 0 ? between : []),
      `> **${joinParts(time_is_text ? time : instant(time), title)}**  `,
      ...(content
        ? statement(content)
            .split('\n')
            .map((line) => `> ${line}  `)
        : []),
    ]);
  },

  flowchart(section, { mode }) {
    const { nodes, edges } = section;
    // An empty flowchart never becomes a code block, whatever the mode.
    if (mode !== 'plain' && nodes.length > 0) return fenced(flowchartMermaid(section));
    const titles = new Map(nodes.map(({ id, title }) => [id, title]));
    // An edge to an unknown node is kept and shows the raw id, whereas the knowledge graph leaves
    // such an edge out.
    const titleOf = (id: string) => titles.get(id) ?? id;
    return [
      ...nodes.map(({ title, content }) => `- ${titled(title, content)}`),
      ...edges.map(({ from, label, to }) => `- ${arrow(titleOf(from), label, titleOf(to))}`),
    ];
  },

  // Cells follow the order of the columns. A missing cell becomes empty, and a cell whose key
  // matches no column is dropped.
  table: ({ columns, rows }) =>
    table(
      columns.map(({ title }) => title),
      rows.map(({ cells }) => columns.map(({ id }) => cells[id] ?? '')),
    ),

  mindmap({ root }, { mode }) {
    if (!root) return [];
    // Unlike the flowchart, a mind map becomes Mermaid code in one mode only.
    return mode === 'markdown' ? fenced(mindmapMermaid(root)) : nestedList(root);
  },

  knowledge_graph({ nodes, edges }) {
    const labels = new Map(nodes.map(({ id, label }) => [id, label]));
    return [
      ...nodes.map(({ label, description }) => `- ${titled(`**${label}**`, description)}`),
      ...edges.flatMap(({ from, label, to }) => {
        // An empty label counts as missing here, so its edges are left out as well.
        const [source, target] = [labels.get(from), labels.get(to)];
        return source && target ? `- ${arrow(source, label, target)}` : [];
      }),
    ];
  },
};
