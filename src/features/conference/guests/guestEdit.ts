import { type Document, isScalar, isSeq, type YAMLSeq } from 'yaml';
import {
  type ConferenceFrontMatter,
  type ConferenceGuestField,
  type ConferenceGuestLink,
  parseConferenceFrontMatter,
} from './frontMatter.ts';
import { documentOf, writeFrontMatter } from './writeFrontMatter.ts';

export const mostGuests = 100;
export const mostGuestLinks = 6;

/** A change to the list of guests of a conference. */
export type ConferenceGuestEdit =
  | { type: 'label'; value: string }
  | { type: 'add' }
  | { type: 'remove'; index: number }
  | { type: 'move'; index: number; offset: number }
  | { type: 'field'; index: number; field: ConferenceGuestField; value: string }
  | { type: 'topics'; index: number; value: string[] }
  | {
      type: 'link';
      index: number;
      linkIndex: number;
      field: keyof ConferenceGuestLink;
      value: string;
    }
  | { type: 'addLink'; index: number }
  | { type: 'removeLink'; index: number; linkIndex: number };

function isPossible({ guests }: ConferenceFrontMatter, edit: ConferenceGuestEdit): boolean {
  if (edit.type === 'label') return true;
  if (edit.type === 'add') return guests.length < mostGuests;
  const guest = guests[edit.index];
  if (!guest) return false;
  if (edit.type === 'move') return guests[edit.index + edit.offset] !== undefined;
  if (edit.type === 'addLink') return guest.links.length < mostGuestLinks;
  return !('linkIndex' in edit) || guest.links[edit.linkIndex] !== undefined;
}

type Place = (string | number)[];

/** Returns the list at a place in the YAML. Creates the list if it is missing. */
function listAt(document: Document, path: Place): YAMLSeq {
  const existingList = document.getIn(path, true);
  const list = isSeq(existingList) ? existingList : document.createNode([]);
  if (list !== existingList) document.setIn(path, list);
  // Keep a comment that was written beside the key of an empty list.
  if (isScalar(existingList)) list.commentBefore = existingList.comment;
  // Write each item on its own line. The YAML library would keep an empty list on one line.
  if (list.items.length === 0) list.flow = false;
  return list;
}

function change(document: Document, edit: ConferenceGuestEdit): void {
  if (edit.type === 'label') {
    document.setIn(['vorlane', 'participants_label'], edit.value);
    return;
  }
  const path = ['vorlane', 'participants'];
  const guests = listAt(document, path);
  if (edit.type === 'add') {
    guests.add(document.createNode({ name: '' }));
    return;
  }
  const { index } = edit;
  const links = () => listAt(document, [...path, index, 'links']);
  switch (edit.type) {
    case 'remove':
      guests.delete(index);
      break;
    case 'move':
      guests.items.splice(index + edit.offset, 0, ...guests.items.splice(index, 1));
      break;
    case 'field':
      guests.setIn([index, edit.field], edit.value);
      break;
    case 'topics':
      guests.setIn([index, 'topics'], document.createNode(edit.value));
      break;
    case 'addLink':
      links().add(document.createNode({ label: '', url: '' }));
      break;
    case 'removeLink':
      links().delete(edit.linkIndex);
      break;
    case 'link':
      links().setIn([edit.linkIndex, edit.field], edit.value);
      break;
  }
}

/** Returns the description after an edit. If the edit isn't possible, the description is returned unchanged. */
export function applyConferenceGuestEdit(description: string, edit: ConferenceGuestEdit): string {
  const read = parseConferenceFrontMatter(description);
  if (!read.editable || !isPossible(read, edit)) return description;
  const document = documentOf(read);
  change(document, edit);
  return writeFrontMatter(description, document, read.body);
}
