/*
 * Converts the knowledge graph of a summary into plain nodes and edges for display. The nodes are
 * built first, because their final ids decide which edges are kept. Texts, names, ids and evidence
 * all come through the reader functions passed in with the template.
 */
import { KnowledgeGraphNodeType } from '#schema/agent/summary/v1/section_graph_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { SectionReaders } from './sectionReader.ts';
import { ifAny, spokenRecord } from './spokenTexts.ts';

export const graphSections: SectionReaders<'knowledgeGraphTemplate'> = {
  /** An edge without both of its nodes cannot be drawn, and is left out. */
  knowledgeGraphTemplate: (template, { says, nameOf, evidence, idOf }) => {
    const nodes = template.nodes.map((node, index) => {
      const name = nameOf(node.speakerRef);
      // The name of a speaker takes precedence over the node's own label, which is read only when
      // that name is empty.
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
    // Both ends must be in `ids`: with nodes `a` and `b`, an edge from `a` to `c` is dropped.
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
