/*
 * Draws the poster: the user's name and avatar from the store on a coloured band, and below it the
 * invitation's code and picture. It reports completion only when the picture has loaded, which is
 * what the parent waits for before it lets the poster be saved. Two things can go wrong, each with
 * its own retry: the invitation may fail to arrive, which the parent asks for again, or its
 * picture may fail to load, which is dealt with here.
 */
import { Image } from 'expo-image';
import { type Ref, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { shallowEqual } from 'react-redux';

import { Avatar } from '@/screens/shared/Avatar';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { sharedStyles } from '@/ui/sharedStyles';
import { TryAgain } from '@/ui/TryAgain';

type Props = {
  /**
   * Lands on the outermost view, so a picture taken through it holds the band and the panel. That
   * view is marked as not collapsable because Android may otherwise leave out a view that only
   * lays out its children, and the ref would have nothing native to point to.
   */
  ref: Ref<View>;
  /**
   * Missing until the answer arrives. The row for the code and the box for the picture have sizes
   * of their own, so the poster keeps its shape meanwhile.
   */
  invitation?: { image: string; invite: string };
  /**
   * Looked at only while there is no invitation; one that has arrived is shown even if a failure
   * is set as well.
   */
  failure?: string;
  onRetry: () => void;
  /** The code's picture is there, and with it all that belongs on the poster. */
  onComplete: () => void;
};

/** Has the same colours in every theme, as it leaves the app. */
export function Poster({ ref, invitation, failure, onRetry, onComplete }: Props) {
  const { username, name } = useAppSelector(getUserSelector, shallowEqual);
  // While this is true the image isn't mounted. Trying again sets it to false, which mounts a new
  // image, and that starts loading afresh without asking for the invitation again.
  const [isBroken, setBroken] = useState(false);
  const small = [sharedStyles.textRegular, styles.small];
  return (
    <View ref={ref} collapsable={false} style={styles.poster} testID="invite-poster">
      <View style={styles.band} testID="profile-view-avatar">
        <Avatar text={username} size={60} />
        <View style={styles.owner}>
          <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.large, styles.onBand]}>
            {name}
          </Text>
          <Text numberOfLines={1} style={[small, styles.onBand]}>
            Halvora号:{username}
          </Text>
        </View>
      </View>
      <View style={styles.panel}>
        <View style={styles.invite}>
          {invitation ? (
            <>
              <Text style={small}>我的邀请码:</Text>
              <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.code]}>
                {invitation.invite}
              </Text>
            </>
          ) : null}
        </View>
        <View style={styles.box}>
          {isBroken ? (
            <TryAgain onPress={() => setBroken(false)} />
          ) : invitation ? (
            <Image
              source={invitation.image}
              onLoad={onComplete}
              onError={() => setBroken(true)}
              accessibilityLabel="扫码加入我的Halvora"
              style={styles.picture}
            />
          ) : failure ? (
            <TryAgain onPress={onRetry} />
          ) : (
            <LoadingIndicator />
          )}
        </View>
        <Text style={small}>扫码加入我的Halvora</Text>
        <Text style={[sharedStyles.textMedium, sharedStyles.textAlignCenter, styles.large]}>
          找项目，找资金，找合作
        </Text>
      </View>
    </View>
  );
}

/**
 * Shared by the poster, its band and its panel, so that both parts fill the whole width.
 */
const WIDTH = 300;

const styles = StyleSheet.create({
  poster: { width: WIDTH, borderRadius: 4, backgroundColor: '#ffffff', marginBottom: 20 },
  band: {
    width: WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 15,
    borderTopLeftRadius: 4,
    borderTopRightRadius: 4,
    backgroundColor: '#08c15c',
  },
  owner: { flex: 1, gap: 4 },
  onBand: { color: '#ffffff' },
  panel: { width: WIDTH, minHeight: 330, alignItems: 'center', borderRadius: 8, paddingVertical: 12 },
  invite: { minHeight: 36, flexDirection: 'row', alignItems: 'baseline', gap: 6, paddingHorizontal: 15 },
  box: {
    width: 200,
    height: 200,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: '#f2f2f2',
    marginBottom: 15,
  },
  picture: { width: '100%', height: '100%' },
  small: { fontSize: 12, lineHeight: 18, color: '#2a2a2a' },
  large: { fontSize: 16, lineHeight: 24, color: '#2a2a2a' },
  code: { flexShrink: 1, fontSize: 18, lineHeight: 24, color: '#2a2a2a' },
});
