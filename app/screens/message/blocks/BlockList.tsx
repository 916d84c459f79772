/*
 * Lays out blocks that have already been read, with one arrangement for each type, and leaves the
 * elements inside them to `ElementView`. `BlockView` picks the arrangement by `type`, and the
 * arrangement tells its elements their place. That place decides further down how large a picture
 * is and whether the use of a control is told at once or waits for a form. Keys are positions, so
 * state such as an opened list of actions belongs to a block's position, not to its content.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';

import { ElementView } from './ElementView';
import { useControlError } from './KitContext';
import { KitImageView } from './KitImageView';
import { KitTextView } from './KitTextView';
import type { KitBlock } from './readBlocks';

/** The blocks of a message or a form, inside the `KitContext` that their controls talk to. */
export const BlockList = ({ blocks }: { blocks: KitBlock[] }) =>
  blocks.map((block, index) => <BlockView key={index} block={block} />);

function BlockView({ block }: { block: KitBlock }) {
  switch (block.type) {
    case 'section':
      return <Section {...block} />;
    case 'actions':
      return <Actions {...block} />;
    case 'context':
      return <Context {...block} />;
    case 'divider':
      return <List.Separator />;
    case 'image':
      // Without a place the picture has no fixed size and is drawn as an attachment that can be
      // opened.
      return <KitImageView item={block} />;
    case 'input':
      return <Input {...block} />;
  }
}

/**
 * The fields of one member of the `KitBlock` union, found by its `type`. The arrangements leave
 * out `type` itself, since `BlockView` has already chosen by it.
 */
type Block<Type extends KitBlock['type']> = Omit<Extract<KitBlock, { type: Type }>, 'type'>;

function Section({ text, fields, accessory }: Block<'section'>) {
  // A picture or an overflow menu is narrow enough to share a row with the text. Any other
  // accessory, such as a select, goes below it and can take the whole width.
  const isBeside = accessory?.type === 'image' || accessory?.type === 'overflow';
  return (
    <View style={[isBeside ? styles.beside : styles.below, accessory?.type === 'overflow' && styles.centred]}>
      <View style={isBeside ? styles.besideText : styles.text}>
        {text && <KitTextView item={text} />}
        {fields.map((field, index) => (
          <KitTextView key={index} item={field} />
        ))}
      </View>
      {accessory && <ElementView element={accessory} place="section" />}
    </View>
  );
}

/** More would crowd out the rest of the message. */
const MOST_ACTIONS = 5;

function Actions({ elements }: Block<'actions'>) {
  const { codeBackground } = useColors();
  // The length is looked at only on the first drawing: six actions start as five and a button,
  // while five start whole. One press shows the rest, and nothing here cuts the list again.
  const [isCut, setCut] = useState(elements.length > MOST_ACTIONS);
  return (
    <View style={styles.actions}>
      {(isCut ? elements.slice(0, MOST_ACTIONS) : elements).map((element, index) => (
        <View key={index} style={element.type === 'button' ? styles.button : styles.action}>
          <ElementView element={element} place="actions" />
        </View>
      ))}
      {isCut && (
        <Button
          type="secondary"
          backgroundColor={codeBackground}
          title={i18n.t('Show_more')}
          onPress={() => setCut(false)}
          style={styles.more}
          testID="block-show-more"
        />
      )}
    </View>
  );
}

/**
 * The place `context` keeps the elements small enough for one row: a picture is 20 points wide,
 * and a markdown text becomes a one-line preview.
 */
const Context = ({ elements }: Block<'context'>) => (
  <View style={styles.context}>
    {elements.map((element, index) => (
      <ElementView key={index} element={element} place="context" />
    ))}
  </View>
);

function Input({ element, label, description, hint }: Block<'input'>) {
  const { titleText, dangerColor, bubbleAuxiliary } = useColors();
  // Looked up by the element's action id, so an element without one has no error. An error also
  // colours the label.
  const error = useControlError(element);
  // A function that returns an element, not a component: a component made anew on each drawing
  // would be mounted again each time.
  const note = (text: ReactNode) => (
    <Text style={[sharedStyles.textRegular, styles.note, { color: bubbleAuxiliary }]}>{text}</Text>
  );
  return (
    <View style={styles.field}>
      {label ? (
        <Text style={[sharedStyles.textMedium, styles.label, { color: error ? dangerColor : titleText }]}>
          {label}
        </Text>
      ) : null}
      {description ? note(description) : null}
      <ElementView element={element} place="field" label={label} />
      {error ? (
        <Text
          accessibilityRole="alert"
          style={[sharedStyles.textRegular, styles.error, { color: dangerColor }]}
        >
          {error}
        </Text>
      ) : null}
      {hint ? note(hint) : null}
    </View>
  );
}

/**
 * `button` grows to fill its row, so that several can share one, while `action` gives any other
 * element a row of its own.
 */
const styles = StyleSheet.create({
  beside: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  centred: { alignItems: 'center' },
  besideText: { flex: 1, gap: 4 },
  below: { gap: 10 },
  text: { gap: 4 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  button: { flexGrow: 1, maxWidth: '100%' },
  action: { width: '100%' },
  more: { height: 44, marginBottom: 0, width: '100%' },
  context: { minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: { gap: 6 },
  label: { fontSize: 14, lineHeight: 20 },
  note: { fontSize: 13, lineHeight: 18 },
  error: { fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
