/** The words for moments, each with its value on the wire. */
export const MOMENT_TYPE_ENUM = {
  conversation: 'MOMENT_TYPE_CONVERSATION',
  note: 'MOMENT_TYPE_NOTE',
  image: 'MOMENT_TYPE_IMAGE',
  file: 'MOMENT_TYPE_FILE',
  link: 'MOMENT_TYPE_LINK',
  feed: 'MOMENT_TYPE_FEED',
  reflection: 'MOMENT_TYPE_REFLECTION',
  multimodal: 'MOMENT_TYPE_MULTIMODAL',
} as const;

/**
 * The client compares the keys, as in `status === 'done'`, while the service sends the values,
 * here `MOMENT_STATUS_DONE`. `as const` keeps both as literal types.
 */
export const MOMENT_STATUS_ENUM = {
  uploaded: 'MOMENT_STATUS_UPLOADED',
  pending: 'MOMENT_STATUS_PENDING',
  processing: 'MOMENT_STATUS_PROCESSING',
  done: 'MOMENT_STATUS_DONE',
  failed: 'MOMENT_STATUS_FAILED',
} as const;

/**
 * Sources have types of their own, apart from the type of their moment. `image`, `file` and `link`
 * occur in both lists, but with different values, such as `SOURCE_TYPE_LINK` and
 * `MOMENT_TYPE_LINK`.
 */
export const SOURCE_TYPE_ENUM = {
  audio: 'SOURCE_TYPE_AUDIO',
  text: 'SOURCE_TYPE_TEXT',
  image: 'SOURCE_TYPE_IMAGE',
  pdf: 'SOURCE_TYPE_PDF',
  file: 'SOURCE_TYPE_FILE',
  link: 'SOURCE_TYPE_LINK',
} as const;

/** What a moment may be read with. */
export const MOMENT_INCLUDE_ENUM = {
  document: 'MOMENT_INCLUDE_DOCUMENT',
  transcript: 'MOMENT_INCLUDE_TRANSCRIPT',
  recording_url: 'MOMENT_INCLUDE_RECORDING_URL',
  live_summary: 'MOMENT_INCLUDE_LIVE_SUMMARY',
  live_summary_snapshot: 'MOMENT_INCLUDE_LIVE_SUMMARY_SNAPSHOT',
  speaker_map: 'MOMENT_INCLUDE_SPEAKER_MAP',
} as const;
