/*
 * Describes data of the assistant's chat: files that it made, and sources that its answers cite.
 * These are types alone, so nothing here checks a value at run time.
 */
import '#unbuilt.ts';

/** A file that the assistant made. */
export interface ProfileChatArtifact {
  artifact_id: string;
  title: string;
  name: string;
  media_type: string;
  size_bytes: number;
  created_at?: string;
  source_format?: 'markdown' | 'html';
  revision: number;
  updated_at?: string;
}

/** What an answer of the assistant cites. */
export interface ProfileChatReference {
  source:
    | 'unknown'
    | 'chat'
    | 'vorlane_moment'
    | 'pellumo_reading'
    | 'manual'
    | 'vorlane_profile_goal'
    | 'vorlane_user_todo'
    | 'vorlane_profile_relation'
    | 'open_web';
  external_id: string;
  content: string;
  /**
   * Check `kind` before reading the other fields: `segment_ids`, for example, exists only with
   * "moment_transcript". The type doesn't tie `kind` to `source`.
   */
  source_anchor?:
    | { kind: 'chat_turn'; session_id: string; user_message_id: string }
    | { kind: 'moment_transcript'; transcript_revision: number; segment_ids: string[] }
    | { kind: 'moment_content'; source_ids: number[]; asset_ids: number[] };
  url?: string;
  title?: string;
  site_name?: string;
  published_at?: string;
}
