import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import type {
  FlowchartEdgeItem,
  FlowchartNodeItem,
  AnnotatedTexts,
  SectionContents,
} from '#models/summary/records.ts';

/** A connection from one step to the next. */
export interface FlowchartConnection extends AnnotatedTexts {
  id: string;
  source: string;
  /** The step to which the connection leads. */
  target: { title: string; annotation?: SpeakerMentionIdentity };
  label: string;
}

export interface FlowchartView {
  nodes: FlowchartNodeItem[];
  edges: FlowchartConnection[];
}

/** Returns the nodes that have a title, and the connections between them. Other nodes can't be shown. */
export function flowchartView({ nodes, edges }: SectionContents['flowchart']): FlowchartView {
  const named = nodes.filter(({ id, title }) => id && title);
  const byId = new Map(named.map((node) => [node.id, node]));
  const connectionOf = (
    { from, to, label = '', speaker_text }: FlowchartEdgeItem,
    index: number,
  ) => {
    const target = byId.get(to);
    if (!target || !byId.has(from)) return [];
    const { title } = target;
    const id = `${from}:${to}:${index}`;
    const annotation = target.speaker_text?.title;
    return [{ id, source: from, target: { title, annotation }, label, speaker_text }];
  };
  return { nodes: named, edges: edges.flatMap(connectionOf) };
}
