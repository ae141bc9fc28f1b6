import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import type {
  FlowchartEdgeItem,
  FlowchartNodeItem,
  AnnotatedTexts,
  SectionContents,
} from '#models/summary/records.ts';

/** A way from one step to the next. */
export interface FlowchartWay extends AnnotatedTexts {
  id: string;
  source: string;
  /** Where it leads. */
  target: { title: string; annotation?: SpeakerMentionIdentity };
  label: string;
}

export interface FlowchartView {
  nodes: FlowchartNodeItem[];
  edges: FlowchartWay[];
}

/** What of a flowchart can be drawn: nodes with a name, and the ways between them. */
export function flowchartView({ nodes, edges }: SectionContents['flowchart']): FlowchartView {
  const named = nodes.filter(({ id, title }) => id && title);
  const byId = new Map(named.map((node) => [node.id, node]));
  const wayOf = ({ from, to, label = '', speaker_text }: FlowchartEdgeItem, place: number) => {
    const target = byId.get(to);
    if (!target || !byId.has(from)) return [];
    const { title } = target;
    const id = `${from}:${to}:${place}`;
    const annotation = target.speaker_text?.title;
    return [{ id, source: from, target: { title, annotation }, label, speaker_text }];
  };
  return { nodes: named, edges: edges.flatMap(wayOf) };
}
