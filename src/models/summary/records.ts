import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import type { FlowchartNodeType } from '#schema/agent/summary/v1/section_diagrams_pb.ts';
import type { KnowledgeGraphNodeType } from '#schema/agent/summary/v1/section_graph_pb.ts';
import type {
  PracticeDifficulty,
  PracticeItemType,
} from '#schema/agent/summary/v1/section_learning_pb.ts';
import type {
  ConflictStatus,
  ConflictType,
  MeetingAttendanceStatus,
  MeetingParticipantRole,
  RiskIssueSeverity,
  RiskIssueStatus,
  RiskIssueType,
} from '#schema/agent/summary/v1/section_meeting_pb.ts';
import type {
  ContentItemType,
  SectionPresentation,
  CausalStatus,
} from '#schema/agent/summary/v1/section_notes_pb.ts';
import type { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import type { WordOf } from '#schema/readers/enumWords.ts';

/** The place of a quote in the recording or in a text. */
export type SourceLocator =
  | { kind: 'transcript'; segment_id: string; start_ms: number; duration_ms: number }
  | { kind: 'text'; start_offset: number; length: number };

export interface EvidenceSource {
  /** The quoted passage. */
  text: string;
  speaker: string;
  locator?: SourceLocator;
}

/** The common base of records with texts. `speaker_text` contains the mentions of speakers by field. */
export interface AnnotatedTexts {
  speaker_text?: Record<string, SpeakerMentionIdentity>;
}

interface Evident extends AnnotatedTexts {
  sources: EvidenceSource[];
}

export interface SummaryTask extends Evident {
  id: string;
  title: string;
  /** The same as the title if the task has no description. */
  content: string;
  assignee?: string;
  status: WordOf<typeof TaskStatus>;
  due_at?: string;
  external_task?: { provider: string; uri: string };
  needs_review: boolean;
}

export interface ContentItem extends Evident {
  text: string;
  kind: WordOf<typeof ContentItemType>;
  /** Set for a branch of a causal analysis. */
  causal_status?: WordOf<typeof CausalStatus>;
  assignee_hint?: string;
}

export interface ContentGroup extends AnnotatedTexts {
  title: string;
  presentation?: WordOf<typeof SectionPresentation>;
  items: ContentItem[];
}

export interface TopicItem extends Evident {
  title: string;
  summary: string;
}

export interface ChapterItem extends Evident {
  title: string;
  summary: string;
  key_points: string[];
}

export interface TimelineItem extends Evident {
  title: string;
  content: string;
  time?: string;
  /** Whether `time` is a text such as "noon", not a timestamp. */
  time_is_text: boolean;
}

export interface FlowchartNodeItem extends Evident {
  id: string;
  title: string;
  content?: string;
  type: WordOf<typeof FlowchartNodeType>;
}

export interface FlowchartEdgeItem extends AnnotatedTexts {
  from: string;
  to: string;
  label?: string;
}

export interface DecisionItem extends Evident {
  title: string;
  content: string;
  reason?: string;
  owner?: string;
}

export interface TableColumnItem extends AnnotatedTexts {
  id: string;
  title: string;
}

export interface TableRowItem extends AnnotatedTexts {
  id: string;
  /** The texts by column id. */
  cells: Record<string, string>;
}

export interface QuoteItem extends AnnotatedTexts {
  content: string;
  speaker?: string;
  context?: string;
  source?: EvidenceSource;
}

export interface MindmapItem extends AnnotatedTexts {
  title: string;
  content?: string;
  children: MindmapItem[];
}

export interface SpeakerItem extends Evident {
  name: string;
  summary: string;
  key_points: string[];
}

export interface QuestionItem extends Evident {
  question: string;
  /** Undefined as long as the question is open. */
  answer?: string;
}

export interface KnowledgePointItem extends Evident {
  id: string;
  title: string;
  definition: string;
  explanation?: string;
  needs_review: boolean;
}

export interface ExampleItem extends Evident {
  id: string;
  title: string;
  context: string;
  steps: string[];
  takeaway?: string;
  needs_review: boolean;
}

export type PracticeAnswer =
  | { kind: 'choice'; correct_ids: string[] }
  | ({ kind: 'text'; text: string } & AnnotatedTexts)
  | { kind: 'none' };

export interface PracticeQuestion extends Evident {
  id: string;
  question: string;
  type: WordOf<typeof PracticeItemType>;
  difficulty?: WordOf<typeof PracticeDifficulty>;
  options: ({ id: string; content: string } & AnnotatedTexts)[];
  answer: PracticeAnswer;
  explanation?: string;
  needs_review: boolean;
}

export interface ParticipantItem extends AnnotatedTexts {
  id: string;
  name: string;
  role: WordOf<typeof MeetingParticipantRole> | 'unknown';
  attendance: WordOf<typeof MeetingAttendanceStatus> | 'unknown';
  needs_review: boolean;
}

export interface RiskItem extends Evident {
  id: string;
  title: string;
  description: string;
  impact?: string;
  mitigation?: string;
  type: WordOf<typeof RiskIssueType>;
  severity: WordOf<typeof RiskIssueSeverity> | 'unknown';
  status: WordOf<typeof RiskIssueStatus> | 'unknown';
  owner?: string;
  due_at?: string;
  needs_review: boolean;
}

export interface ConflictItem extends Evident {
  id: string;
  title: string;
  description: string;
  resolution?: string;
  type: WordOf<typeof ConflictType>;
  status: WordOf<typeof ConflictStatus>;
  positions: ({ speaker: string; position: string; rationale?: string } & AnnotatedTexts)[];
  needs_review: boolean;
}

interface KnowledgeGraphNodeItem extends Evident {
  id: string;
  label: string;
  type: WordOf<typeof KnowledgeGraphNodeType>;
  description?: string;
}

interface KnowledgeGraphEdgeItem extends Evident {
  from: string;
  to: string;
  label: string;
}

/** The content of each kind of section. */
export interface SectionContents {
  todo: { tasks: SummaryTask[] };
  /** `content` is Markdown. `groups` is empty if the service has not divided the content. */
  full_content: { content: string; groups: ContentGroup[] };
  topics: { topics: TopicItem[] };
  chapters: { chapters: ChapterItem[] };
  timeline: { events: TimelineItem[] };
  /** An edge can refer to a node that doesn't exist. */
  flowchart: { nodes: FlowchartNodeItem[]; edges: FlowchartEdgeItem[] };
  decisions: { decisions: DecisionItem[] };
  table: { columns: TableColumnItem[]; rows: TableRowItem[] };
  quotes: { quotes: QuoteItem[] };
  mindmap: { root?: MindmapItem };
  speakers: { speakers: SpeakerItem[] };
  questions: { questions: QuestionItem[] };
  knowledge_points: { points: KnowledgePointItem[] };
  examples: { examples: ExampleItem[] };
  practice: { items: PracticeQuestion[] };
  meeting_overview: {
    objective: string;
    started_at?: string;
    duration_ms?: number;
    participants: ParticipantItem[];
  };
  risks_issues: { items: RiskItem[] };
  conflicts: { conflicts: ConflictItem[] };
  knowledge_graph: { nodes: KnowledgeGraphNodeItem[]; edges: KnowledgeGraphEdgeItem[] };
  /** A kind of section that this client doesn't know. `raw_case` is the service's name for this kind. */
  unknown: { raw_case: string };
}

export type SummarySectionKind = keyof SectionContents;

interface SectionHead extends AnnotatedTexts {
  id: string;
  /** Empty if the section has no title of its own, and is shown under the name of its kind. */
  title: string;
  needs_review: boolean;
  origin: 'generated' | 'user_edited';
  last_edited_at?: string;
  /** The section in the form that the service uses. An edit changes this object and sends it back. */
  template_json: Record<string, unknown>;
}

/** A section of any kind, or of one kind, such as `SummarySection<'todo'>`. */
export type SummarySection<Kind extends SummarySectionKind = SummarySectionKind> = {
  [Each in Kind]: SectionHead & { kind: Each } & SectionContents[Each];
}[Kind];

/** The summary of a moment in one language. */
export interface SummaryDocument extends AnnotatedTexts {
  document_id: string;
  /** Increases with every edit. An edit must send the revision that it is based on. */
  revision: number;
  title: string;
  /** Empty for the original language. */
  language: string;
  /** Whether a user has edited the summary. */
  is_edited?: boolean;
  generated_at?: string;
  /** The current names by speaker id. A plain object, because `withStructuralSharing` can't compare two `Map`s. */
  speaker_names?: Readonly<Record<string, string>>;
  sections: SummarySection[];
}
