import { buildConfig } from '#base/buildConfig.ts';
import { previewImageInMiniProgram } from '#hosts/miniProgramBridge.ts';
import { saveImageFile } from '#hosts/nativeImageSave.ts';
import { isMobileUserAgent } from '#hosts/visitorDevice.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { copyPicture } from '#ui/image/copyPicture.ts';
import { toPng } from '#ui/image/toPng.ts';

/**
 * Whether the user can save the picture to a gallery, as on phones. Elsewhere the picture is copied to the clipboard.
 */
export const savesPictures = (): boolean =>
  buildConfig.target === 'shell' || isMobileUserAgent(navigator.userAgent);

async function pictureOf({ image, content_type }: ExecutiveBrief): Promise<Blob> {
  if ('inline_content' in image)
    return new Blob([image.inline_content as BlobPart], { type: content_type });
  const answer = await fetch(image.download_url, { cache: 'no-store' });
  if (!answer.ok) throw new Error('Executive brief download failed');
  return new Blob([await answer.blob()], { type: content_type });
}

const pngOf = async (brief: ExecutiveBrief): Promise<Blob> =>
  toPng(await pictureOf(brief), brief.width, brief.height);

export const saveBrief = async (brief: ExecutiveBrief): Promise<void> =>
  void (await saveImageFile(await pngOf(brief), 'Vorlane-summary.png'));

export const copyBrief = (brief: ExecutiveBrief): Promise<void> => copyPicture(() => pngOf(brief));

/** Opens the picture in the mini program's own viewer, where the user can save it. */
export async function openBriefInMiniProgram({ image }: ExecutiveBrief): Promise<void> {
  const isOpen = 'download_url' in image && (await previewImageInMiniProgram(image.download_url));
  if (!isOpen) throw new Error('The mini program did not open the picture');
}
