import type { JsonObject } from '@bufbuild/protobuf';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import {
  mapSuggestionSourceAnchor,
  type SuggestionSourceAnchor,
} from '#models/evidence/sourceAnchor.ts';
import { type EvidenceSourceName, evidenceSourceName } from '#models/people/evidence.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ProfileChatArtifact as ProfileChatArtifactMessage,
  ProfileChatArtifactSourceFormat,
} from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import type { ProfileChatReference as ProfileChatReferenceMessage } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import {
  type ProfileChatToolCall as ProfileChatToolCallMessage,
  ProfileChatToolCallStatus,
  type ProfileChatToolProposal as ProfileChatToolProposalMessage,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { invalidReply, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A file that the assistant has written. */
export interface ProfileChatArtifact {
  artifact_id: string;
  title: string;
  /** The name of the file. */
  name: string;
  media_type: string;
  size_bytes: number;
  created_at?: string;
  /** Set when the file is generated from a text that can be edited. */
  source_format?: WordOf<typeof ProfileChatArtifactSourceFormat>;
  /** Increases with each edit. Edit requests contain the revision that the user has edited. */
  revision: number;
  updated_at?: string;
}

/** A source that an answer of the assistant cites. */
export interface ProfileChatReference {
  source: EvidenceSourceName;
  /** The id of the moment, goal or person within its source. */
  external_id: string;
  content: string;
  source_anchor?: SuggestionSourceAnchor;
  url?: string;
  title?: string;
  site_name?: string;
  published_at?: string;
}

export interface ProfileChatToolCall {
  call_id: string;
  /** A short name for the place where the tool runs, for example "device", "cloud" or "web". */
  server: string;
  tool: string;
  status: WordOf<typeof ProfileChatToolCallStatus>;
  error_message?: string;
  /** The files that the tool has worked on. */
  paths?: string[];
}

/** An action of the assistant that waits for the user's consent. */
export interface ProfileChatToolProposal {
  proposal_id: string;
  server: string;
  tool: string;
  summary: string;
  arguments: JsonObject;
  /** The JSON schema of the arguments. */
  input_schema?: JsonObject;
  destructive: boolean;
  status: WordOf<typeof ProfileChatToolProposalStatus>;
  created_at?: string;
  resolved_at?: string;
}

/** Whether the proposal is still undecided or being executed. */
export const isOpenProposal = ({ status }: ProfileChatToolProposal): boolean =>
  status === 'pending' || status === 'executing';

export function mapChatArtifact(artifact: ProfileChatArtifactMessage): ProfileChatArtifact {
  if (!artifact.artifactId) throw invalidReply('profile chat artifact without artifact_id');
  return {
    artifact_id: artifact.artifactId,
    title: artifact.title,
    name: stripBidiMarks(artifact.name),
    media_type: artifact.mediaType,
    size_bytes: toSafeInteger(artifact.sizeBytes, 'profile chat artifact size_bytes'),
    created_at: timestampToIso(artifact.createdAt),
    source_format: enumWord(ProfileChatArtifactSourceFormat, artifact.sourceFormat),
    revision: toSafeInteger(artifact.revision, 'profile chat artifact revision'),
    updated_at: timestampToIso(artifact.updatedAt),
  };
}

export const mapProfileChatReference = (
  reference: ProfileChatReferenceMessage,
): ProfileChatReference => ({
  source: evidenceSourceName(reference.source),
  external_id: reference.externalId,
  content: reference.content,
  source_anchor: mapSuggestionSourceAnchor(reference.sourceAnchor),
  url: reference.url || undefined,
  title: reference.title || undefined,
  site_name: reference.siteName || undefined,
  published_at: timestampToIso(reference.publishedAt),
});

export const mapProfileChatToolCall = (call: ProfileChatToolCallMessage): ProfileChatToolCall => ({
  call_id: call.callId,
  server: call.server,
  tool: call.tool,
  status: enumWord(ProfileChatToolCallStatus, call.status) ?? 'started',
  error_message: call.errorMessage || undefined,
  paths: call.paths.length > 0 ? call.paths : undefined,
});

export const mapToolProposal = (
  proposal: ProfileChatToolProposalMessage,
): ProfileChatToolProposal => ({
  proposal_id: proposal.proposalId,
  server: proposal.server,
  tool: proposal.tool,
  summary: proposal.summary,
  arguments: proposal.arguments ?? {},
  input_schema: proposal.inputSchema,
  destructive: proposal.destructive,
  status: enumWord(ProfileChatToolProposalStatus, proposal.status) ?? 'pending',
  created_at: timestampToIso(proposal.createdAt),
  resolved_at: timestampToIso(proposal.resolvedAt),
});
