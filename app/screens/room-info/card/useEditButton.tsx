import { useLayoutEffect } from 'react';

import i18n from '@/i18n';
import { useLatest } from '@/lib/useLatest';
import type { ScreenProps } from '@/navigation/types';
import * as HeaderButton from '@/ui/HeaderButton';
import { LoadingIndicator } from '@/ui/LoadingIndicator';

/** The way from a card to its form, for those who may change it. */
export function useEditButton(
  navigation: ScreenProps<'RoomInfoView'>['navigation'],
  canEdit: boolean,
  edit: () => void,
  /** What the form starts with is still on its way. */
  isBusy = false,
) {
  const editRef = useLatest(edit);
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: canEdit
        ? () => (
            <HeaderButton.Container>
              <HeaderButton.Item
                iconName="edit"
                createIcon={isBusy ? () => <LoadingIndicator style={null} /> : undefined}
                accessibilityLabel={i18n.t('Edit')}
                onPress={() => editRef.current()}
                testID="room-info-view-edit-button"
              />
            </HeaderButton.Container>
          )
        : undefined,
    });
  }, [navigation, canEdit, editRef, isBusy]);
}
