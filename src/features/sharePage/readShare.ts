/*
 * Parses the JSON of a share against its schema, with the lenient options, and maps the message to
 * the view model.
 */
import { mapSharedMomentView, type SharedMomentView } from '#models/shares/shareMappers.ts';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';

export const readShare = (json: unknown): SharedMomentView =>
  mapSharedMomentView(fromJson(GetShareResponseSchema, json, lenientReadOptions));
