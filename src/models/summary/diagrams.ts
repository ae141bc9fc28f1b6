/*
 * Turns the knowledge graph, timeline, flowchart, table and mindmap templates of a summary into
 * plain records. mapSummaryTemplate picks a reader by the template's case and hands it a
 * SectionReader, whose helpers resolve texts, speaker names, sources and ids. Nodes, rows and
 * events keep the order in which they arrive, because fallback ids are built from that order.
 */
import { speakerTextField } from '#models/speakers/speakerMentions.ts';
import {
  FlowchartNodeType,
  type MindmapNode,
  type TableRow,
} from '#schema/agent/summary/v1/section_diagrams_pb.ts';
import { KnowledgeGraphNodeType } from '#schema/agent/summary/v1/section_graph_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { ifAny, annotatedRecord, annotateText } from './annotatedTexts.ts';
import type { MindmapItem, TableRowItem } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';

export const graphSections: SectionReaders<'knowledgeGraphTemplate'> = {
  /** Leaves out edges without both of their nodes, because such edges can't be drawn. */
  knowledgeGraphTemplate: (template, { textOf, nameOf, evidence, idOf }) => {
    const nodes = template.nodes.map((node, index) => {
      // A node that stands for a speaker shows the name from the speaker map instead of its own
      // label. A node labelled "Speaker 1" for a speaker called Ann becomes "Ann".
      const name = nameOf(node.speakerRef);
      return {
        ...annotatedRecord({
          label: name.text ? name : textOf(node, 'label'),
          description: ifAny(textOf(node, 'description')),
        }),
        id: idOf(node.nodeId, 'kg', index),
        type: enumWord(KnowledgeGraphNodeType, node.type) ?? 'topic',
        sources: node.sources.map(evidence),
      };
    });
    // Uses the ids after idOf has filled in missing ones, so an edge may point to a node by its
    // fallback id, such as 'tpl-3-kg-0' for the first node of the fourth template.
    const ids = new Set(nodes.map(({ id }) => id));
    const edges = template.edges
      .filter(({ fromNodeId, toNodeId }) => ids.has(fromNodeId) && ids.has(toNodeId))
      .map((edge) => ({
        ...annotatedRecord({ label: textOf(edge, 'label') }),
        from: edge.fromNodeId,
        to: edge.toNodeId,
        sources: edge.sources.map(evidence),
      }));
    return { kind: 'knowledge_graph', nodes, edges };
  },
};

/**
 * Calls itself for the children and so copies the whole tree. A node without a title gets an empty
 * one, while empty content becomes undefined.
 */
const mapMindmapNode = (node: MindmapNode, reader: SectionReader): MindmapItem => ({
  ...annotatedRecord({
    title: reader.textOf(node, 'title'),
    content: ifAny(reader.textOf(node, 'content')),
  }),
  children: node.children.map((child) => mapMindmapNode(child, reader)),
});

/**
 * Resolves each cell once and then splits the result: the texts go to `cells`, and the speaker
 * details go to `speaker_text` under keys such as 'cells/c1'. Both halves use the column's id as
 * their key, so they must change together.
 */
function mapTableRow(row: TableRow, id: string, { names }: SectionReader): TableRowItem {
  const cells = Object.entries(row.cells).map(
    ([column, text]) => [column, annotateText(text, row.annotatedCells[column], names)] as const,
  );
  return {
    ...speakerTextField(
      Object.fromEntries(cells.map(([column, { identity }]) => [`cells/${column}`, identity])),
    ),
    id,
    cells: Object.fromEntries(cells.map(([column, { text }]) => [column, text])),
  };
}

/** Reads the sections that the page shows as diagrams. */
export const diagramSections: SectionReaders<
  'timelineTemplate' | 'flowchartTemplate' | 'tableTemplate' | 'mindmapTemplate'
> = {
  // An event's time is free text or a timestamp. Only the text can mention speakers; a timestamp
  // becomes an ISO text. An event with no time at all takes the second path too, and gets an
  // undefined time with `time_is_text` false.
  timelineTemplate: ({ events }, { textOf, evidence, names }) => ({
    kind: 'timeline',
    events: events.map((event) => ({
      ...annotatedRecord({
        title: textOf(event, 'title'),
        content: textOf(event, 'content'),
        time:
          event.time.case === 'timeText'
            ? annotateText(event.time.value, event.annotatedTimeText, names)
            : { text: timestampToIso(event.time.value) },
      }),
      time_is_text: event.time.case === 'timeText',
      sources: event.sources.map(evidence),
    })),
  }),

  // Edges are kept even if their nodes are missing, unlike in the knowledge graph, so whoever
  // draws them has to cope with unknown ids.
  flowchartTemplate: ({ nodes, edges }, { textOf, evidence, idOf }) => ({
    kind: 'flowchart',
    nodes: nodes.map((node, index) => ({
      ...annotatedRecord({ title: textOf(node, 'title'), content: ifAny(textOf(node, 'content')) }),
      id: idOf(node.id, 'node', index),
      type: enumWord(FlowchartNodeType, node.type) ?? 'step',
      sources: node.sources.map(evidence),
    })),
    edges: edges.map((edge) => ({
      ...annotatedRecord({ label: ifAny(textOf(edge, 'label')) }),
      from: edge.fromNodeId,
      to: edge.toNodeId,
    })),
  }),

  // Rows without an id get a fallback, but column ids stay as they were sent, because the cells of
  // each row are found by them.
  tableTemplate: ({ columns, rows }, reader) => ({
    kind: 'table',
    columns: columns.map((column) => ({
      ...annotatedRecord({ title: reader.textOf(column, 'title') }),
      id: column.columnId,
    })),
    rows: rows.map((row, index) => mapTableRow(row, reader.idOf(row.rowId, 'row', index), reader)),
  }),

  mindmapTemplate: ({ root }, reader) => ({
    kind: 'mindmap',
    root: root && mapMindmapNode(root, reader),
  }),
};
