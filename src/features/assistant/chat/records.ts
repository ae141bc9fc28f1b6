import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import type { JsonObject } from '@bufbuild/protobuf';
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
import {
  mapSuggestionSourceAnchor,
  type SuggestionSourceAnchor,
} from '#models/evidence/sourceAnchor.ts';
import { type EvidenceSourceName, evidenceSourceName } from '#models/people/evidence.ts';
import { invalidReply, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A file that the assistant made. */
export interface ProfileChatArtifact {
  artifact_id: string;
  title: string;
  /** Of the file. */
  name: string;
  media_type: string;
  size_bytes: number;
  created_at?: string;
  /** Present when the file is made from a text that can be edited. */
  source_format?: WordOf<typeof ProfileChatArtifactSourceFormat>;
  /** Rises with every edit; an edit names the one that it was made on. */
  revision: number;
  updated_at?: string;
}

/** What an answer of the assistant cites. */
export interface ProfileChatReference {
  source: EvidenceSourceName;
  /** Id within the source: of the moment, the goal, the person. */
  external_id: string;
  content: string;
  source_anchor?: SuggestionSourceAnchor;
  url?: string;
  title?: string;
  site_name?: string;
  published_at?: string;
}

/** A tool that the assistant used. */
export interface ProfileChatToolCall {
  call_id: string;
  /** Short name of where the tool runs, for example "device", "cloud" or "web". */
  server: string;
  tool: string;
  status: WordOf<typeof ProfileChatToolCallStatus>;
  error_message?: string;
  /** The files that it worked on. */
  paths?: string[];
}

/** Something that the assistant wants to do, and that waits for the user's word. */
export interface ProfileChatToolProposal {
  proposal_id: string;
  server: string;
  tool: string;
  summary: string;
  arguments: JsonObject;
  /** JSON schema of the arguments. */
  input_schema?: JsonObject;
  destructive: boolean;
  status: WordOf<typeof ProfileChatToolProposalStatus>;
  created_at?: string;
  resolved_at?: string;
}

/** Nothing has come of it yet. */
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
