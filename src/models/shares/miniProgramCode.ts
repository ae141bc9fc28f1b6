import { toBase64 } from '#hosts/base64.ts';
import type { GetShareMiniProgramCodeResponse } from '#schema/vorlane/sharing/v1/mini_program_code_pb.ts';

const versions = ['release', 'trial', 'develop'];
const largestImage = 1_048_576;

/** How the files of each kind of picture begin. */
const signatures: Record<string, readonly number[] | undefined> = {
  'image/png': [137, 80, 78, 71, 13, 10, 26, 10],
  'image/jpeg': [255, 216, 255],
};

/** A picture that WeChat reads, and that opens the shared moment in the mini program. */
export interface ShareMiniProgramCode {
  /** The picture itself, as an address. */
  imageUrl: string;
  /** Which edition of the mini program it opens: "release", "trial" or "develop". */
  version: string;
}

export function mapShareMiniProgramCode({
  imageData,
  mimeType,
  envVersion,
}: GetShareMiniProgramCodeResponse): ShareMiniProgramCode {
  const signature = signatures[mimeType];
  const isPicture =
    signature?.every((byte, place) => imageData[place] === byte) &&
    imageData.length <= largestImage;
  if (!isPicture || !versions.includes(envVersion)) throw new Error('小程序码暂时不可用，请重试');
  return { imageUrl: `data:${mimeType};base64,${toBase64(imageData)}`, version: envVersion };
}
