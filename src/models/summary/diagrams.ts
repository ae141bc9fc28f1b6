import {
  FlowchartNodeType,
  type MindmapNode,
  type TableRow,
} from '#schema/agent/summary/v1/section_diagrams_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { speakerTextField } from '#models/speakers/speakerMentions.ts';
import { KnowledgeGraphNodeType } from '#schema/agent/summary/v1/section_graph_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import type { MindmapItem, TableRowItem } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';
import { ifAny, spokenRecord, spokenText } from './spokenTexts.ts';

export const graphSections: SectionReaders<'knowledgeGraphTemplate'> = {
  /** Leaves out edges without both of their nodes, because such edges can't be drawn. */
  knowledgeGraphTemplate: (template, { says, nameOf, evidence, idOf }) => {
    const nodes = template.nodes.map((node, index) => {
      const name = nameOf(node.speakerRef);
      return {
        ...spokenRecord({
          label: name.text ? name : says(node, 'label'),
          description: ifAny(says(node, 'description')),
        }),
        id: idOf(node.nodeId, 'kg', index),
        type: enumWord(KnowledgeGraphNodeType, node.type) ?? 'topic',
        sources: node.sources.map(evidence),
      };
    });
    const ids = new Set(nodes.map(({ id }) => id));
    const edges = template.edges
      .filter(({ fromNodeId, toNodeId }) => ids.has(fromNodeId) && ids.has(toNodeId))
      .map((edge) => ({
        ...spokenRecord({ label: says(edge, 'label') }),
        from: edge.fromNodeId,
        to: edge.toNodeId,
        sources: edge.sources.map(evidence),
      }));
    return { kind: 'knowledge_graph', nodes, edges };
  },
};

const mapMindmapNode = (node: MindmapNode, reader: SectionReader): MindmapItem => ({
  ...spokenRecord({
    title: reader.says(node, 'title'),
    content: ifAny(reader.says(node, 'content')),
  }),
  children: node.children.map((child) => mapMindmapNode(child, reader)),
});

function mapTableRow(row: TableRow, id: string, { names }: SectionReader): TableRowItem {
  const cells = Object.entries(row.cells).map(
    ([column, text]) => [column, spokenText(text, row.annotatedCells[column], names)] as const,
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
  timelineTemplate: ({ events }, { says, evidence, names }) => ({
    kind: 'timeline',
    events: events.map((event) => ({
      ...spokenRecord({
        title: says(event, 'title'),
        content: says(event, 'content'),
        time:
          event.time.case === 'timeText'
            ? spokenText(event.time.value, event.annotatedTimeText, names)
            : { text: timestampToIso(event.time.value) },
      }),
      time_is_text: event.time.case === 'timeText',
      sources: event.sources.map(evidence),
    })),
  }),

  flowchartTemplate: ({ nodes, edges }, { says, evidence, idOf }) => ({
    kind: 'flowchart',
    nodes: nodes.map((node, index) => ({
      ...spokenRecord({ title: says(node, 'title'), content: ifAny(says(node, 'content')) }),
      id: idOf(node.id, 'node', index),
      type: enumWord(FlowchartNodeType, node.type) ?? 'step',
      sources: node.sources.map(evidence),
    })),
    edges: edges.map((edge) => ({
      ...spokenRecord({ label: ifAny(says(edge, 'label')) }),
      from: edge.fromNodeId,
      to: edge.toNodeId,
    })),
  }),

  tableTemplate: ({ columns, rows }, reader) => ({
    kind: 'table',
    columns: columns.map((column) => ({
      ...spokenRecord({ title: reader.says(column, 'title') }),
      id: column.columnId,
    })),
    rows: rows.map((row, index) => mapTableRow(row, reader.idOf(row.rowId, 'row', index), reader)),
  }),

  mindmapTemplate: ({ root }, reader) => ({
    kind: 'mindmap',
    root: root && mapMindmapNode(root, reader),
  }),
};
