/*
 * Maps the format names used as keys here to the schema's enum values.
 */
import { ExportFormat } from '#schema/vorlane/summary/v1/export_pb.ts';

export const exportFormatMap = {
  markdown: ExportFormat.MARKDOWN,
  long_image: ExportFormat.LONG_IMAGE,
  docx: ExportFormat.DOCX,
  pdf: ExportFormat.PDF,
  source_media: ExportFormat.SOURCE_MEDIA,
};
