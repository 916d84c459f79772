/*
 * Follows the making of a channel with the shared creation reducer.
 */
import { CREATE_CHANNEL } from '../actionTypes';
import { createCreationReducer } from './creation';

export default createCreationReducer(CREATE_CHANNEL);
