/*
 * Draws a block's picture either as a small square, which can't be opened, or as an attached image
 * that `showAttachment` can open. The place decides between the two.
 */
import { useContext } from 'react';

import { useColors } from '@/theme';
import { Picture } from '@/ui/Picture';

import { useDrawing } from '../frozenPictures';
import { useMessageContext } from '../MessageContext';
import { AttachedImage } from '../parts/AttachedImage';
import { addressElsewhere, pictureSource } from '../parts/pictureSource';
import { KitContext, type Place } from './KitContext';
import type { KitImage } from './readBlocks';

/**
 * Sides of the square. `actions`, `field` or no place at all give undefined, which leads to the
 * attached image.
 */
const SIZES: Partial<Record<Place, number>> = { section: 88, context: 20 };

/** As large as its place wants it; a picture of its own can be opened. */
export function KitImageView({ item: { imageUrl }, place }: { item: KitImage; place?: Place }) {
  const { codeBackground } = useColors();
  const context = useMessageContext();
  const { showAttachment } = useContext(KitContext);
  const size = place && SIZES[place];
  // Stands before the early return because hooks must run on each drawing. Without a size it gets
  // no address, as the square isn't drawn then. Once `hasFrozen` is set, the square's source is
  // emptied.
  const { hasFrozen, onLoadEnd } = useDrawing(size ? addressElsewhere(imageUrl, context.baseUrl) : undefined);
  if (!size) return <AttachedImage attachment={{ image_url: imageUrl }} showAttachment={showAttachment} />;
  return (
    <Picture
      source={hasFrozen ? {} : pictureSource(imageUrl, context)}
      onLoadEnd={onLoadEnd}
      contentFit="cover"
      accessibilityLabel=""
      style={{ width: size, height: size, borderRadius: 2, backgroundColor: codeBackground }}
    />
  );
}
