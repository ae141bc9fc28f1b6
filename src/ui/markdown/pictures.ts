import { defaultUrlTransform } from 'react-markdown';
import { apiBaseUrl, buildConfig } from '#base/buildConfig.ts';
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { textNode, type TreeNode } from './tree.ts';

interface ElementNode extends TreeNode {
  tagName?: string;
  properties?: Record<string, unknown>;
}

/** Returns the protocol and host of an address, or undefined if the address is invalid. */
function serverOf(address: string, page?: string): string | undefined {
  try {
    const { protocol, host } = new URL(address, page);
    return `${protocol}//${host}`;
  } catch {
    return undefined;
  }
}

/**
 * Whether a picture comes from this service or is contained in the text. With any other picture, another server would
 * learn who reads the text.
 */
export function isOwnPicture(address: string, page = globalThis.location?.href): boolean {
  if (/^(blob:|data:image\/)/.test(address)) return true;
  const server = serverOf(address, page);
  const own = [page ?? '', apiBaseUrl(), buildConfig.profileImageOrigin];
  return server !== undefined && own.some((host) => serverOf(host, page) === server);
}

/** Replaces pictures from other servers with links. A picture inside a link is replaced with its text. */
export const foreignPicturesPlugin = () => (tree: TreeNode) => replaceForeign(tree, false);

function replaceForeign(parent: ElementNode, withinLink: boolean): void {
  const linked = withinLink || parent.tagName === 'a';
  parent.children = parent.children?.map((child: ElementNode) => {
    const { src, alt } = child.properties ?? {};
    if (child.tagName !== 'img' || isOwnPicture(String(src))) {
      replaceForeign(child, linked);
      return child;
    }
    const words = textNode(String(alt || src));
    if (linked) return words;
    return { type: 'element', tagName: 'a', properties: { href: src }, children: [words] };
  });
}

/** Returns the address if it is safe in a link or picture, and an empty text otherwise. */
export function safeAddress(address: string, attribute: string): string {
  const isSafe = attribute === 'src' ? isOwnPicture(address) : isLinkAddress(address);
  return isSafe ? address : defaultUrlTransform(address);
}
