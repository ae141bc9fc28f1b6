import { toBase64 } from '#hosts/base64.ts';
import type { GetShareMiniProgramCodeResponse } from '#schema/vorlane/sharing/v1/mini_program_code_pb.ts';

const versions = ['release', 'trial', 'develop'];
const largestImage = 1_048_576;

/** The first bytes of the files of each type. */
const signatures: Record<string, readonly number[] | undefined> = {
  'image/png': [137, 80, 78, 71, 13, 10, 26, 10],
  'image/jpeg': [255, 216, 255],
};

/** A code that users scan with WeChat to open the shared moment in the mini program. */
export interface ShareMiniProgramCode {
  /** The picture of the code, as a data URL. */
  imageUrl: string;
  /** The edition of the mini program that the code opens: "release", "trial" or "develop". */
  version: string;
}

export function mapShareMiniProgramCode({
  imageData,
  mimeType,
  envVersion,
}: GetShareMiniProgramCodeResponse): ShareMiniProgramCode {
  const signature = signatures[mimeType];
  const isPicture =
    signature?.every((byte, index) => imageData[index] === byte) &&
    imageData.length <= largestImage;
  if (!isPicture || !versions.includes(envVersion)) throw new Error('小程序码暂时不可用，请重试');
  return { imageUrl: `data:${mimeType};base64,${toBase64(imageData)}`, version: envVersion };
}
